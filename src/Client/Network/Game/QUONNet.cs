using Engine.Application;
using ProtoBuf;

namespace QUONNetwork;

/// <summary>The game connection with the heads of its messages, and the way of each message to those who registered for it.</summary>
public class QUONNet : ThreadReviceNet
{
    private static int queue;

    private readonly Dictionary<int, MsgStreamCallbackDelegate> callbacks = [];

    // The body under way; the game's own callback gets it too.
    private readonly MemoryStream body = new();
    private MsgCommonCallbackDelegate? commonCallback;
    private List<int>? listedIds;
    private List<int>? bothIds;
    private Action<NetState, NetState, ENetStateChangeReason, int?>? onNetStateChange;

    static QUONNet() => App.Ended += static () => (queue, s_LuaCallBack) = (0, null);

    /// <summary>The game's callback for listed ids.</summary>
    public static LuaCallbackDelegate? s_LuaCallBack { get; set; }

    public void Connect(string host, int port, Action<NetState, NetState, ENetStateChangeReason, int?>? onNetStateChange)
    {
        Disconnected(NetState.State_ClientClose, ENetStateChangeReason.InternalClear, null);
        this.onNetStateChange = onNetStateChange;
        BeginConnectServer(host, port);
    }

    /// <summary>Sends raw bytes. The number of the message is taken even when it can't be sent.</summary>
    public void SendBuffer(ushort msgId, ushort serverId, byte[]? buf, out int sequenceId)
    {
        if (IsSending)
            Log.Error("=====>> Error: IsSending ....");
        body.SetLength(0);
        body.Write(buf);
        Send(msgId, serverId, out sequenceId);
    }

    /// <summary>Sends an encoded message.</summary>
    public void Send<T>(ushort msgId, ushort serverId, T data, out int sequenceId)
    {
        body.SetLength(0);
        Serializer.Serialize(body, data);
        Send(msgId, serverId, out sequenceId);
    }

    public void DisConnect(int reason) => DisconnectServer(reason);

    public override void DisconnectServer(int reason)
    {
        try
        {
            base.DisconnectServer(reason);
        }
        catch (Exception e)
        {
            Log.Warning("DisconnectServer: " + e.Message);
        }
    }

    public bool UpdateNetwork(float deltaTime)
    {
        UpdateConnection();
        return true;
    }

    public void Reset() { }

    /// <summary>The ids that go to the game's callback. Later changes to the list count.</summary>
    public void Register(List<int>? list) => listedIds = list;

    /// <summary>A second such list; an id in both goes there twice.</summary>
    public void RegisterBoth(List<int>? list) => bothIds = list;

    /// <summary>Adds a handler of every message, or moves it to the end.</summary>
    public void RegisterCommonCallback(MsgCommonCallbackDelegate? callback)
    {
        commonCallback -= callback;
        commonCallback += callback;
    }

    /// <summary>Sets the handler of an id, which gets the decoded body. Without one the earlier handler stays.</summary>
    public void Register<T>(int msgId, MsgPBCallbackDelegate<T>? callback)
    {
        if (callback == null)
            return;
        Register(msgId, (id, clientSequence, serverId, stream) =>
        {
            T? data;
            try
            {
                data = stream.ReadPB<T>();
            }
            catch (Exception e)
            {
                Log.Error($"msgId = {msgId}, Deserialize error = {e.Message}");
                return;
            }

            if (data == null)
            {
                Log.Error($"msgId = {msgId}, MsgStreamCallbackDelegate : data is null");
                return;
            }

            try
            {
                callback(id, clientSequence, serverId, data);
            }
            catch (Exception e)
            {
                Log.Error($"msgId = {msgId}, callback error = {e.Message}");
            }
        });
    }

    protected override int OnNewMessage(ref BitMemStream msg)
    {
        ushort msgId = 0, serverId = 0;
        int clientSequence = 0, serverSequence = 0;
        long unused = 0;
        msg.Serial(ref msgId);
        msg.Serial(ref clientSequence);
        msg.Serial(ref serverSequence);
        msg.Serial(ref unused);
        msg.Serial(ref serverId);
        if (s_LuaCallBack is { } callback)
        {
            int start = msg.GetPos();
            if (listedIds?.Contains(msgId) == true)
                callback(body, msgId, clientSequence, serverSequence, serverId, msg);
            if (bothIds?.Contains(msgId) == true)
            {
                start = msg.GetPos();
                callback(body, msgId, clientSequence, serverSequence, serverId, msg);
            }

            msg.SetPos(start);
        }

        commonCallback?.Invoke(msgId, clientSequence, serverSequence, serverId, msg);
        if (callbacks.TryGetValue(msgId, out MsgStreamCallbackDelegate? handler))
            handler(msgId, clientSequence, serverId, msg);
        return 0;
    }

    protected override void OnNetStateChange(NetState oldState, NetState newState, ENetStateChangeReason changeReason, int? customReason)
    {
        base.OnNetStateChange(oldState, newState, changeReason, customReason);
        onNetStateChange?.Invoke(oldState, newState, changeReason, customReason);
    }

    private void Register(int msgId, MsgStreamCallbackDelegate callback) => callbacks[msgId] = callback;

    private void Send(ushort msgId, ushort serverId, out int sequenceId)
    {
        sequenceId = ++queue;
        BitMemStream msg = GetSendMsg();
        msg.Serial(ref msgId);
        msg.Serial(ref sequenceId);
        msg.Serial(ref serverId);
        msg.SerialMemoryStream(body);
        msg.FixMsg();
        SendSockMsg(msg);
    }
}
