using System.Text.Json;
using Engine.Application;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;
using Plugins.ORVKWebSessionSDK;

namespace Plugins.ORVKStageSDK.MailMessage;

/// <summary>Receives the native SDK's calls, on the native SDK's thread, for the run of the live client in which it was created.</summary>
public class WebSessionSdkCallGameAPI : ORVKWebSessionSdkCallGameAPI
{
    public const string TAG = nameof(WebSessionSdkCallGameAPI);
    public const string Method_didRecieveConfigCallback = "didRecieveConfigCallback";
    public const string Method_websocketConnectStatusCallback = "websocketConnectStatusCallback";
    public const string Method_recieveMailModuleDataCallback = "recieveMailModuleDataCallback";
    public const string Method_otherLoginCallback = "otherLoginCallback";

    private const long LoggedIn = 1;

    private readonly MailControllerMini client = MailControllerMini.getInstance();
    private readonly MailRun run = MailControllerMini.getInstance().CurrentRun;
    private readonly MailStoreHost? store = MailStoreHost.Running;
    private volatile bool hasConfiguration, hasLoggedIn, isMuted;

    /// <summary>While true, calls are only logged.</summary>
    internal bool IsMuted
    {
        get => isMuted;
        set => isMuted = value;
    }

    // A receiver is registered while the link still serves the previous player. Only a configuration or a login shows that it has switched.
    private bool AcceptsMail => !run.IsOver && (hasConfiguration || hasLoggedIn);

    /// <summary>Always answers "{}". Throws only for a mail message that isn't JSON; the bridge logs that.</summary>
    public override string sdkCallGameAPI(string methodName, string jsonParam)
    {
        string logged = methodName switch
        {
            Method_didRecieveConfigCallback => Secrets.Mask(jsonParam),
            // It may be the previous player's, but the log file already the next one's.
            Method_recieveMailModuleDataCallback when !AcceptsMail => "",
            _ => jsonParam,
        };
        ORVKMailSDKLog.Log($"{TAG}.sdkCallGameAPI: methodName = {methodName},jsonParam = {logged}");
        if (IsMuted)
            return "{}";
        switch (methodName)
        {
            case Method_didRecieveConfigCallback when !run.IsOver:
                OnConfiguration(jsonParam);
                break;
            case Method_websocketConnectStatusCallback:
                OnConnectStatus(jsonParam);
                break;
            case Method_recieveMailModuleDataCallback when AcceptsMail:
                WebSessionManager.Instance.OnMailMessage(run, jsonParam);
                store?.OnMailMessage(jsonParam);
                break;
            case Method_otherLoginCallback:
                ORVKMailSDKLog.Log("------otherLoginCallback!!");
                break;
        }

        return "{}";
    }

    private void OnConfiguration(string json)
    {
        if (hasConfiguration)
        {
            ORVKMailSDKLog.Log("already didRecieveConfigCallback！No more processing.");
            return;
        }

        hasConfiguration = true;
        try
        {
            ConfigManager.InitConfigCallBack(json);
            store?.OnConfiguration();
        }
        catch (Exception e)
        {
            hasConfiguration = false;
            ORVKMailSDKLog.LogError("Method_didRecieveConfigCallback err: " + e.Message);
        }
    }

    private void OnConnectStatus(string? json)
    {
        object? status;
        try
        {
            status = Json.ReadReceived<object>(json, JsonStyle.Members);
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            // Not a status report; the call itself is in the log already.
            return;
        }

        if (status is not Dictionary<string, object?> members || !members.TryGetValue("code", out object? code))
            ORVKMailSDKLog.LogError("sdkCallGameAPI.websocketConnectStatusCallback err : code not found.");
        else if (code is LoggedIn)
            OnLogin();
        else if (code is long)
            ORVKMailSDKLog.Log($"WebSocket state code : {code}");
    }

    private void OnLogin()
    {
        ORVKMailSDKLog.Log("logged in!");
        hasLoggedIn = true;
        client.OnLoginSuccess(run);
        store?.OnLogin();
    }
}
