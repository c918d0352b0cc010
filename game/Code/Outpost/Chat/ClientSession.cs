using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;

namespace Outpost;

/// <summary>The player's chat session, on the client's <see cref="SessionManager"/>.</summary>
internal sealed class ClientSession : IChatSession, IMessageHandlerProto
{
    private Action<byte[]>? received;

    public void Connect(string userId, Action<byte[]> received, Action<bool, string> stateChanged)
    {
        this.received = received;
        SessionManager.Instance.RegisterProtoHandler(this);
        SessionManager.Instance.Connect(null, CommonDataSDK.AppId!, userId, CommonDataSDK.ServerId,
            onConnected: () => stateChanged(true, "Connected"),
            onReConnected: () => stateChanged(true, "Connected again"),
            onConnectFail: () => stateChanged(false, "The chat server can't be reached. Trying again…"),
            onConnectClose: () => stateChanged(false, "No connection to the chat server"),
            onLoggedIn: () => stateChanged(true, "Logged in"));
    }

    public void Send(byte[] frame) => SessionManager.Instance.SendAsync(frame);

    /// <summary>The session manager closes the connection when its last handler is removed.</summary>
    public void Leave() => SessionManager.Instance.UnRegisterHanderProto(this);

    public void OnProtoMessage(byte[] proData) => received?.Invoke(proData);
}
