/*
 * Opens a gateway connection with a URL built from the player's and SDK's data, and passes its
 * events on to an engine object. The connection is static, so there is one for all instances, and
 * it is disposed when the app ends. Each event travels through Notify to the receiver given at
 * initialization.
 */
using Engine.Application;
using Engine.Native;
using Engine.Scene;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;

namespace Desktop.Native;

/// <summary>
/// The desktop implementation of the native WebSocket SDK, for games that don't use the session's connection. It reports events to the
/// given receiver as engine messages.
/// </summary>
internal sealed class CommonWsManager
{
    public const string ClassName = "com.quon.wscommon.CommonWsManager";

    private static GatewayLink? link;

    private string receiver = "";

    static CommonWsManager() => App.Ended += static () =>
    {
        link?.Dispose();
        link = null;
    };

    public void initCommonWs(NativeObject? activity, string appId, string deviceId, int serverId, long roleId, string allianceId, int allianceRank,
        int cityLevel, int lordLevel, string userLanguage, string userExtra, string receiver)
    {
        // A repeated call replaces the connection, so the previous one has to be closed first.
        link?.Dispose();
        this.receiver = receiver;
        SdkVersion version = CommonDataSDK.GetSDKVersion();
        string query = SessionManager.Instance.CreatUrlParams(
            appId, roleId.ToString(), serverId, version.commonSdkVersion, version.chatSdkVersion, version.mailSdkVersion);
        // The first callback reports only the login confirmation, as a fixed message; the second
        // forwards the text it gets unchanged.
        link = new GatewayLink(DomainConfigV2.GET_WEBSOCKET_URL + query, envelope =>
        {
            if (GatewayLink.IsLoginConfirmation(envelope))
                Notify("notifyLoginResult", """{"cmd":"login.success"}""");
        }, text => Notify("notifyWsMessage", text));
    }

    public void closeCommonWs()
    {
        // Closing without a connection sends no close notification, so a second close stays
        // silent.
        if (link == null)
            return;
        link.Dispose();
        link = null;
        Notify("notifyCloseResult", "{}");
    }

    /// <summary>
    /// The arguments are themselves JSON text, carried as a string inside the outer JSON, so the
    /// receiver has to parse twice.
    /// </summary>
    private void Notify(string name, string args) => Messages.Send(receiver, "callVoidFun", Json.Write(new Call { name = name, args = args }));

    private sealed class Call
    {
        public string? name;
        public string? args;
    }
}
