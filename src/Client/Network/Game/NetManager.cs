using Engine.Application;

namespace QUONNetwork;

/// <summary>The game's way to its server.</summary>
public class NetManager : StageBehaviourSingle<NetManager>
{
    private readonly QUONNet m_NetClient = new();

    public bool IsConnected => m_NetClient.IsConnected;

    public void Connect(string host, int port, Action<NetState, NetState, ENetStateChangeReason, int?>? onNetStateChange)
    {
        m_NetClient.DisconnectServer((int)ENetStateCustomReason.Clear);
        m_NetClient.Connect(host, port, onNetStateChange);
    }

    public void DisConnect(int reason) => m_NetClient.DisconnectServer(reason);

    public void DisConnectTimeout() =>
        m_NetClient.Disconnected(NetState.State_DisconTimeout, ENetStateChangeReason.Custom, (int)ENetStateCustomReason.OnConnectTimeout);

    public void DisConnectGM() =>
        m_NetClient.Disconnected(NetState.State_Client_GM, ENetStateChangeReason.Custom, (int)ENetStateCustomReason.Gm);

    /// <summary>Sends raw bytes; of both ids the low 16 bits count.</summary>
    public void SendBuffer(int msgId, int serverId, byte[]? buf, out int sequenceId) =>
        m_NetClient.SendBuffer((ushort)msgId, (ushort)serverId, buf, out sequenceId);

    /// <inheritdoc cref="QUONNet.Send{T}(ushort, ushort, T, out int)"/>
    public void Send<T>(ushort msgId, ushort serverId, T data, out int sequenceId) => m_NetClient.Send(msgId, serverId, data, out sequenceId);

    /// <inheritdoc cref="QUONNet.Register{T}(int, MsgPBCallbackDelegate{T}?)"/>
    public void Register<T>(int msgId, MsgPBCallbackDelegate<T>? callback) => m_NetClient.Register(msgId, callback);

    /// <inheritdoc cref="QUONNet.RegisterCommonCallback(MsgCommonCallbackDelegate?)"/>
    public void RegisterCommonCallback(MsgCommonCallbackDelegate? callback) => m_NetClient.RegisterCommonCallback(callback);

    /// <inheritdoc cref="QUONNet.Register(List{int}?)"/>
    public void Register(List<int>? list) => m_NetClient.Register(list);

    /// <inheritdoc cref="QUONNet.RegisterBoth(List{int}?)"/>
    public void RegisterBoth(List<int>? list) => m_NetClient.RegisterBoth(list);

    /// <summary>The host of an address, or the text itself when it is none.</summary>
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

    public override void Clear() => m_NetClient.DisconnectServer((int)ENetStateCustomReason.Clear);

    protected override void OnFrame() => m_NetClient.UpdateConnection();

    protected override void OnQuitting() => m_NetClient.DisconnectServer((int)ENetStateCustomReason.OnApplicationQuit);

    protected override void OnDestroyed()
    {
        m_NetClient.DisconnectServer(0);
        m_NetClient.Dispose();
    }
}
