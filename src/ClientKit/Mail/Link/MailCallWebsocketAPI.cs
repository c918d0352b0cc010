using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;
using Plugins.ORVKWebSessionSDK;

namespace Plugins.ORVKStageSDK.MailMessage;

/// <summary>The mail SDK's calls to the native foundation SDK.</summary>
public sealed class MailCallWebsocketAPI
{
    public const string Method_initSDK = "initSDK";

    private MailCallWebsocketAPI()
    {
    }

    public static MailCallWebsocketAPI Instance { get; } = new();

    /// <summary>Registers a new receiver and hands the player's identity to the native SDK, which may call back before this returns.</summary>
    public void InitWebsocketSDK(string? appid, int serverId, string userId, string? deviceId, int serverType, int areaType)
    {
        ORVKMailSDKLog.Log(
            $"MailCallWebsocketAPI.InitWebsocketSDK: appid:{appid}--serverId{serverId}--userId:{userId}--deviceId:{deviceId}--serverType{serverType}");
        // The bridge routes calls to the receiver before the native SDK learns of it. Until then they belong to the previous player,
        // whose login must not open this receiver to pushes.
        var receiver = new WebSessionSdkCallGameAPI { IsMuted = true };
        ORVKWebSessionAPI.Instance.registerSDKCallGameInstance(receiver);
        receiver.IsMuted = false;
        string paramJson = MailJson.Write(new Dictionary<string, object?>
        {
            ["appId"] = appid,
            ["serverId"] = serverId,
            ["userId"] = userId,
            ["deviceId"] = deviceId,
            ["serverType"] = serverType,
            ["areaType"] = areaType,
            ["domainType"] = MailControllerMini.getInstance().domainType,
        });
        ORVKMailSDKLog.Log($"MailCallWebsocketAPI.InitWebsocketSDK: methodName = {Method_initSDK},paramJson = {paramJson}");
        ORVKWebSessionAPI.Instance.gameCallSdk(Method_initSDK, paramJson);
    }

    /// <summary>Has no effect: the native SDK has no call to close its connection.</summary>
    public void CloseWebsoket()
    {
    }
}
