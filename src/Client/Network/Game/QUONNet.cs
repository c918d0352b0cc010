using Engine.Application;
using ProtoBuf;

namespace QUONNetwork;

/// <summary>Adds message headers to the game connection and dispatches received messages to their handlers.</summary>
public class QUONNet : ThreadReviceNet
{
    private static int queue;

    private readonly Dictionary<int, MsgStreamCallbackDelegate> callbacks = [];

    // Scratch stream for outgoing bodies; also passed to s_LuaCallBack.
    private readonly MemoryStream body = new();
    private MsgCommonCallbackDelegate? commonCallback;
    private List<int>? listedIds;
    private List<int>? bothIds;
    private Action<NetState, NetState, ENetStateChangeReason, int?>? onNetStateChange;

    static QUONNet() => App.Ended += static () => (queue, s_LuaCallBack) = (0, null);

    /// <summary>Handles the ids passed to <see cref="Register(List{int}?)"/> and <see cref="RegisterBoth"/>.</summary>
    public static LuaCallbackDelegate? s_LuaCallBack { get; set; }

    public void Connect(string host, int port, Action<NetState, NetState, ENetStateChangeReason, int?>? onNetStateChange)
    {
        Disconnected(NetState.State_ClientClose, ENetStateChangeReason.InternalClear, null);
        this.onNetStateChange = onNetStateChange;
        BeginConnectServer(host, port);
    }

    /// <summary>Sends a raw body. When not connected, the message is dropped but still consumes a sequence number.</summary>
    public void SendBuffer(ushort msgId, ushort serverId, byte[]? buf, out int sequenceId)
    {
        if (IsSending)
            Log.Error("=====>> Error: IsSending ....");
        body.SetLength(0);
        body.Write(buf);
        Send(msgId, serverId, out sequenceId);
    }

    /// <summary>Serializes and sends a message; dropped when not connected. Throws when the body exceeds 10,227 bytes.</summary>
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

    /// <summary>Sets the ids that go to <see cref="s_LuaCallBack"/>. The list is not copied, so later changes take effect.</summary>
    public void Register(List<int>? list) => listedIds = list;

    /// <summary>Sets a second list of ids for <see cref="s_LuaCallBack"/>. An id in both lists is delivered twice.</summary>
    public void RegisterBoth(List<int>? list) => bothIds = list;

    /// <summary>Adds a handler for every message. One that is already registered moves to the end.</summary>
    public void RegisterCommonCallback(MsgCommonCallbackDelegate? callback)
    {
        commonCallback -= callback;
        commonCallback += callback;
    }

    /// <summary>Replaces the handler of an id; null is ignored. It gets the deserialized body on the main thread, and its exceptions are logged.</summary>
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
                Log.Error($"msgId = {msgId}, callback error = {e}");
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
        var message = (body, msgId, clientSequence, serverSequence, serverId, msg);
        if (s_LuaCallBack is { } callback)
        {
            int start = msg.GetPos();
            if (listedIds?.Contains(msgId) == true)
                Callbacks.Run(callback, message, static (call, m) => call(m.body, m.msgId, m.clientSequence, m.serverSequence, m.serverId, m.msg));
            if (bothIds?.Contains(msgId) == true)
            {
                start = msg.GetPos();
                Callbacks.Run(callback, message, static (call, m) => call(m.body, m.msgId, m.clientSequence, m.serverSequence, m.serverId, m.msg));
            }

            msg.SetPos(start);
        }

        Callbacks.Run(ref commonCallback, message, static (call, m) => call(m.msgId, m.clientSequence, m.serverSequence, m.serverId, m.msg));
        if (callbacks.TryGetValue(msgId, out MsgStreamCallbackDelegate? handler))
            Callbacks.Run(handler, message, static (call, m) => call(m.msgId, m.clientSequence, m.serverId, m.msg));
        return 0;
    }

    protected override void OnNetStateChange(NetState oldState, NetState newState, ENetStateChangeReason changeReason, int? customReason)
    {
        base.OnNetStateChange(oldState, newState, changeReason, customReason);
        Callbacks.Run(ref onNetStateChange, (oldState, newState, changeReason, customReason),
            static (call, change) => call(change.oldState, change.newState, change.changeReason, change.customReason));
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
