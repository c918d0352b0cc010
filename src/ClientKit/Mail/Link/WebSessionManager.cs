using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageSDK.MailMessage;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The mail SDK's entry to the web-session link, over which the native SDK delivers the remote settings, logins and pushes.</summary>
public sealed class WebSessionManager
{
    private readonly MailProtoHandler messageHandler = new();

    private WebSessionManager()
    {
    }

    public static WebSessionManager Instance { get; } = new();

    /// <summary>Starts the link for the live client's player, replacing any earlier connection.</summary>
    public void InitWebSessionSDK(string? appId, string userId, int serverId)
    {
        MailControllerMini client = MailControllerMini.getInstance();
        MailCallWebsocketAPI.Instance.InitWebsocketSDK(appId, serverId, userId, client.deviceId, client.serverType, areaType: 1);
    }

    /// <summary>Has no effect: the native SDK connects by itself.</summary>
    public void ConnectWebsocket(SynchronizationContext? sync, string? appId, string userId, int serverId)
    {
    }

    /// <summary>Has no effect: the native SDK keeps its connection until the next start replaces it.</summary>
    public void CloseSession() => MailCallWebsocketAPI.Instance.CloseWebsoket();

    /// <summary>Handles a pushed message on the calling thread. Throws if it isn't JSON.</summary>
    public void OnMailMessage(string message) => messageHandler.OnMailMessage(message);

    internal void OnMailMessage(MailRun run, string message) => messageHandler.OnMailMessage(run, message);
}
