using Engine.Application;

namespace QUONNetwork;

/// <summary>The TCP connection to the game server. Main thread only, and all callbacks run there.</summary>
public class NetManager : StageBehaviourSingle<NetManager>
{
    private readonly QUONNet netClient = new();

    /// <summary>
    /// Whether a socket is open. It stays so after the server has closed the connection, until <see cref="DisConnect"/> or <see cref="Connect"/>:
    /// to reconnect, watch the state changes instead.
    /// </summary>
    public bool IsConnected => netClient.IsConnected;

    /// <summary>
    /// Closes any current connection and starts a new one without blocking. Failures don't throw:
    /// the callback gets every state change as (old state, new state, reason, custom reason).
    /// </summary>
    public void Connect(string host, int port, Action<NetState, NetState, ENetStateChangeReason, int?>? onNetStateChange)
    {
        netClient.DisconnectServer((int)ENetStateCustomReason.Clear);
        netClient.Connect(host, port, onNetStateChange);
    }

    public void DisConnect(int reason) => netClient.DisconnectServer(reason);

    public void DisConnectTimeout() =>
        netClient.Disconnected(NetState.State_DisconTimeout, ENetStateChangeReason.Custom, (int)ENetStateCustomReason.OnConnectTimeout);

    public void DisConnectGM() =>
        netClient.Disconnected(NetState.State_Client_GM, ENetStateChangeReason.Custom, (int)ENetStateCustomReason.Gm);

    /// <summary>Sends a raw body; dropped when not connected. Both ids are truncated to 16 bits.</summary>
    public void SendBuffer(int msgId, int serverId, byte[]? buf, out int sequenceId) =>
        netClient.SendBuffer((ushort)msgId, (ushort)serverId, buf, out sequenceId);

    /// <inheritdoc cref="QUONNet.Send{T}(ushort, ushort, T, out int)"/>
    public void Send<T>(ushort msgId, ushort serverId, T data, out int sequenceId) => netClient.Send(msgId, serverId, data, out sequenceId);

    /// <inheritdoc cref="QUONNet.Register{T}(int, MsgPBCallbackDelegate{T}?)"/>
    public void Register<T>(int msgId, MsgPBCallbackDelegate<T>? callback) => netClient.Register(msgId, callback);

    /// <inheritdoc cref="QUONNet.RegisterCommonCallback(MsgCommonCallbackDelegate?)"/>
    public void RegisterCommonCallback(MsgCommonCallbackDelegate? callback) => netClient.RegisterCommonCallback(callback);

    /// <inheritdoc cref="QUONNet.Register(List{int}?)"/>
    public void Register(List<int>? list) => netClient.Register(list);

    /// <inheritdoc cref="QUONNet.RegisterBoth(List{int}?)"/>
    public void RegisterBoth(List<int>? list) => netClient.RegisterBoth(list);

    /// <summary>The host of a URL. An invalid URL is logged and returned unchanged.</summary>
    public static string GetDomainFromUrl(string url)
    {
        try
        {
            return new Uri(url).Host;
        }
        catch (Exception e)
        {
            Log.Error(e.Message);
            return url;
        }
    }

    public override void Clear() => netClient.DisconnectServer((int)ENetStateCustomReason.Clear);

    protected override void OnFrame() => netClient.UpdateConnection();

    protected override void OnQuitting() => netClient.DisconnectServer((int)ENetStateCustomReason.OnApplicationQuit);

    protected override void OnDestroyed()
    {
        netClient.DisconnectServer(0);
        netClient.Dispose();
    }
}
