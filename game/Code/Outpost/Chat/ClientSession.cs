using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;

namespace Outpost;

/// <summary>The one session that the client has for its player.</summary>
internal sealed class ClientSession : IChatSession, IMessageHandlerProto
{
    private Action<byte[]>? take;

    public void Connect(string userId, Action<byte[]> take, Action<string> tell)
    {
        this.take = take;
        SessionManager.Instance.RegisterProtoHandler(this);
        SessionManager.Instance.Connect(null, CommonDataSDK.AppId!, userId, CommonDataSDK.ServerId, () => tell("Connected"), () => tell("Connected again"),
            () => tell("No gateway; the next try follows"), () => tell("Closed"), () => tell("Logged in"));
    }

    public void Send(byte[] frame) => SessionManager.Instance.SendAsync(frame);

    /// <summary>Without anybody who listens, the session ends.</summary>
    public void Leave() => SessionManager.Instance.UnRegisterHanderProto(this);

    public void OnProtoMessage(byte[] proData) => take?.Invoke(proData);
}
