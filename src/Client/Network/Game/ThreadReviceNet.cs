using System.Collections.Concurrent;
using System.Net.Sockets;
using Engine.Application;

namespace QUONNetwork;

/// <summary>
/// The connection to a game server. Each attempt has a thread that connects, then receives and frames messages. Sending and the delivery of
/// messages and state changes happen on the main thread.
/// </summary>
public class ThreadReviceNet : IDisposable
{
    public const int BUF_SIZE = 10240;
    public const int SYS_SEND_BUF_SIZE = 10240;
    public const int QUEUE_SIZE = 400;
    public const int RECV_QUEUE_CACHE_SIZE = 100;
    public const int DEFAULT_TIMEOUT = 3000;

    private const int IdleMilliseconds = 10;

    // A larger stream is left to the garbage collector: a burst of large messages would keep its memory forever.
    private const int MaxRecycledSize = 100 * 1024;

    // Guards the state, the order of queued changes and the current link. Data from a closed link is discarded under this lock.
    private readonly Lock gate = new();
    private readonly ConcurrentQueue<NetStateChangeInfo> changes = new();
    private readonly SafeQueue received = new(QUEUE_SIZE);

    // As large as the receive queue: at RECV_QUEUE_CACHE_SIZE, a longer burst would allocate 10 KB per extra message.
    private readonly SafeQueue recycled = new(QUEUE_SIZE);
    private volatile NetState state;
    // The latest attempt. It stays here when it is closed, so that the late failure of a closed attempt differs from that of a replaced one.
    private volatile ServerLink? link;
    // The link is closed: messages to it are dropped and its errors ignored. The state doesn't tell, since the socket stays open after a receive error.
    private volatile bool needClose;
    // A closed attempt that then failed to connect, until the next frame reports it. By then a new attempt may have replaced it.
    private volatile ServerLink? failedAfterClose;
    private BitMemStream? outgoing;

    /// <summary>Whether a message is being sent.</summary>
    public bool IsSending { get; private set; }

    /// <summary>Whether messages can be sent. This becomes true slightly after the socket itself has connected.</summary>
    public bool IsConnected => link is { } current && !needClose && state != NetState.State_Initialized && current.Socket is { Connected: true };

    /// <summary>The number of received messages that are not yet delivered.</summary>
    internal int PendingCount => received.Count;

    /// <summary>
    /// Starts connecting, and resolves a host name in the background. Returns false when an attempt is already in progress or this one fails immediately.
    /// </summary>
    public bool BeginConnectServer(string hostname, int port, AddressFamily addFamily = AddressFamily.Unspecified, bool quiet = false)
    {
        Log.Info($"BeginConnectServer:{hostname}:{port}");
        if (state == NetState.State_Initialized)
            return false;
        if (state == NetState.State_Connected)
            DisconnectServer(0);
        CloseAndJoin(NetState.State_Initialized, ENetStateChangeReason.InternalSocketInit);
        // The previous attempt is replaced even if this one fails before it has a socket.
        lock (gate)
            link = null;
        try
        {
            ArgumentException.ThrowIfNullOrEmpty(hostname);
            var next = new ServerLink(hostname, port);
            lock (gate)
            {
                link = next;
                needClose = false;
            }

            // Not on the thread pool, which asset loads need: a look-up or a server that doesn't answer can block for many seconds.
            new Thread(() => Run(next)) { IsBackground = true, Name = "Game connection" }.Start();
            return true;
        }
        catch (Exception e)
        {
            Log.Error(e.Message);
            ChangeState(NetState.State_ConnectFailed, ENetStateChangeReason.InternalSocketBeginConnectException);
            return false;
        }
    }

    /// <summary>Delivers received messages, then state changes. Call it every frame.</summary>
    public bool UpdateConnection()
    {
        DeliverMessages();
        ReportLateFailure();
        // Those that a callback causes wait for the next frame: one that reconnects to a host that fails at once would never let this frame end.
        for (int left = changes.Count; left > 0 && changes.TryDequeue(out NetStateChangeInfo change); left--)
        {
            // Messages that arrived before a disconnect are delivered before the disconnect is reported.
            DeliverMessages();
            OnNetStateChange(change.oldState, change.newState, change.changeReason, change.customReason);
        }

        return true;
    }

    /// <summary>Closes the socket in any state and discards undelivered messages.</summary>
    public virtual void DisconnectServer(int reason)
    {
        CloseAndJoin(NetState.State_ClientClose, ENetStateChangeReason.Custom, reason);
        ResetCacheQueue();
    }

    /// <summary>Closes an open or pending connection with the given state; does nothing when it has already ended.</summary>
    public void Disconnected(NetState state, ENetStateChangeReason reason, int? customReason)
    {
        try
        {
            if (CloseAndJoin(state, reason, customReason, onlyFrom: NetState.State_Connected))
                ResetCacheQueue();
        }
        catch (Exception e)
        {
            Log.Warning("Disconnect Exception: " + e.Message);
        }
    }

    /// <summary>Sends a complete message. The socket is non-blocking, so a full send buffer closes the connection.</summary>
    public bool SendSockMsg(BitMemStream msg)
    {
        if (needClose)
            return true;
        if (state != NetState.State_Connected || !IsConnected || msg.Length == 0)
            return false;
        IsSending = true;
        try
        {
            for (ReadOnlySpan<byte> rest = msg.Message; rest.Length > 0;)
            {
                int sent = link!.Socket.Send(rest, SocketFlags.None);
                if (sent <= 0)
                {
                    IsSending = false;
                    Log.Error($"send ERROR sendLength = {sent}");
                    Disconnected(NetState.State_DisconSendErr1, ENetStateChangeReason.InternalSendMessageHasError, null);
                    return false;
                }

                rest = rest[sent..];
            }

            IsSending = false;
            return true;
        }
        catch (Exception e)
        {
            IsSending = false;
            Log.Error("send ERROR " + e.Message);
            Disconnected(NetState.State_DisconSendErr2, ENetStateChangeReason.InternalSendMessageHasError, null);
            return false;
        }
    }

    /// <summary>Dequeues the next received message. Recycle it with <see cref="ReturnRecvMsg"/>.</summary>
    public bool GetOneMessage([NotNullWhen(true)] out BitMemStream? msg) => received.Pop(out msg);

    /// <summary>Resets and returns the single, reused stream for building outgoing messages.</summary>
    public BitMemStream GetSendMsg()
    {
        if (outgoing == null)
            return outgoing = new BitMemStream(inputStream: false);
        outgoing.Reset();
        outgoing.SetInOut(inputStream: false);
        return outgoing;
    }

    /// <summary>Rents an empty stream for an incoming message.</summary>
    public BitMemStream GetRecvMsg()
    {
        if (!recycled.Pop(out BitMemStream? msg))
            return new BitMemStream(inputStream: true);
        msg.Reset();
        msg.SetInOut(inputStream: true);
        return msg;
    }

    /// <summary>Returns a message's stream to the pool.</summary>
    public void ReturnRecvMsg(BitMemStream? msg)
    {
        if (msg?.BufferLengthR <= MaxRecycledSize)
            recycled.Push(msg);
    }

    public void SetNetState(NetState state)
    {
        lock (gate)
            this.state = state;
    }

    /// <summary>Queues a state change for the next <see cref="UpdateConnection"/>.</summary>
    public void AddNetStateChangeInfo(NetState oldState, NetState newState, ENetStateChangeReason changeReason, int? customReason)
    {
        Log.Info($"AddNetStateChangeInfo oldstate:{oldState} newState {newState} changeReason {changeReason}");
        lock (gate)
            changes.Enqueue(new NetStateChangeInfo { oldState = oldState, newState = newState, changeReason = changeReason, customReason = customReason });
    }

    public void Dispose()
    {
        ServerLink? open;
        lock (gate)
            open = TakeOpenLink();
        open?.Close();
        GC.SuppressFinalize(this);
    }

    /// <summary>Called on the main thread for each message. The stream is recycled after the call. An exception is logged.</summary>
    protected virtual int OnNewMessage(ref BitMemStream msg) => 0;

    protected virtual void OnNetStateChange(NetState oldState, NetState newState, ENetStateChangeReason changeReason, int? customReason) { }

    private void ChangeState(NetState newState, ENetStateChangeReason reason, int? customReason = null)
    {
        lock (gate)
        {
            NetState oldState = state;
            state = newState;
            AddNetStateChangeInfo(oldState, newState, reason, customReason);
        }
    }

    /// <summary>Delivers only the messages that are queued now, so that a steady stream can't stall the frame.</summary>
    private void DeliverMessages()
    {
        int count = received.Count;
        for (int i = 0; i < count && GetOneMessage(out BitMemStream? msg); i++)
        {
            try
            {
                OnNewMessage(ref msg);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }

            ReturnRecvMsg(msg);
        }
    }

    private void Run(ServerLink own)
    {
        if (!Connect(own))
            return;
        while (state == NetState.State_Connected && !IsClosedOrReplaced(own))
        {
            if (!Receive(own))
                Thread.Sleep(IdleMilliseconds);
        }
    }

    private bool Connect(ServerLink attempt)
    {
        try
        {
            attempt.Connect();
            lock (gate)
            {
                ObjectDisposedException.ThrowIf(IsClosedOrReplaced(attempt), this);
                ChangeState(NetState.State_Connected, ENetStateChangeReason.InternalOnConnectSuccess);
            }

            return true;
        }
        catch (Exception e)
        {
            lock (gate)
            {
                // A newer attempt has replaced this one, so its failure is not reported.
                if (attempt != link)
                    return false;
                if (needClose)
                {
                    failedAfterClose = attempt;
                    return false;
                }

                Log.Warning("Connect failed: " + e.Message);
                ChangeState(NetState.State_ConnectFailed, e is ArgumentException
                    ? ENetStateChangeReason.InternalSocketBeginConnectException
                    : ENetStateChangeReason.InternalSocketHasError);
                TakeOpenLink();
            }

            attempt.Close();
            return false;
        }
    }

    /// <summary>Reports the failure of an attempt that the game closed, unless a new attempt has replaced it.</summary>
    private void ReportLateFailure()
    {
        if (failedAfterClose == null)
            return;
        lock (gate)
        {
            if (failedAfterClose == link)
                ChangeState(NetState.State_ConnectFailed, ENetStateChangeReason.InternalSocketHasError);
            failedAfterClose = null;
        }
    }

    /// <summary>Whether a link was closed or replaced.</summary>
    private bool IsClosedOrReplaced(ServerLink candidate) => candidate != link || needClose;

    /// <summary>Receives until the socket is idle; false when the queue is full or the connection has ended.</summary>
    private bool Receive(ServerLink from)
    {
        try
        {
            while (EnqueueMessages(from))
            {
                // A length of 4 or less is invalid, but only ends the connection once further bytes follow it.
                int missing = from.Decoder.MissingBytes;
                int count = 0;
                if (missing > 0 || !from.Decoder.HasPayload)
                {
                    if (!from.Socket.Poll(TimeSpan.FromMilliseconds(IdleMilliseconds), SelectMode.SelectRead))
                        return true;
                    count = from.Socket.Receive(from.Decoder.GetFreeSpace());
                }

                if (missing < 0)
                    throw new InvalidDataException("The message length is smaller than the length prefix itself.");
                if (missing == 0 || count <= 0)
                {
                    EndReceiving(from, NetState.State_DisconRecvErr1);
                    return false;
                }

                from.Decoder.Advance(count);
            }
        }
        catch (Exception e)
        {
            if (EndReceiving(from, NetState.State_DisconRecvErr2))
                Log.Warning("RecvCallback ERROR " + e.Message);
        }

        return false;
    }

    /// <summary>Queues all complete messages; false when the queue is full or the connection has ended.</summary>
    private bool EnqueueMessages(ServerLink from)
    {
        lock (gate)
        {
            if (IsClosedOrReplaced(from))
                return false;
            while (from.Decoder.HasMessage)
            {
                if (!received.HasIdle)
                    return false;
                BitMemStream msg = GetRecvMsg();
                from.Decoder.ReadMessage(msg);
                received.Push(msg);
            }

            return received.HasIdle;
        }
    }

    /// <summary>Reports a receive error, leaving the socket open until the game disconnects or reconnects. False when it already has.</summary>
    private bool EndReceiving(ServerLink from, NetState newState)
    {
        lock (gate)
        {
            if (IsClosedOrReplaced(from) || state != NetState.State_Connected)
                return false;
            ChangeState(newState, ENetStateChangeReason.InternalRecvMessageHasError);
            return true;
        }
    }

    /// <summary>Changes the state and closes the socket. Does nothing and returns false when the state is above <paramref name="onlyFrom"/>.</summary>
    private bool CloseAndJoin(NetState newState, ENetStateChangeReason reason, int? customReason = null, NetState onlyFrom = (NetState)int.MaxValue)
    {
        ServerLink? open;
        lock (gate)
        {
            if (state > onlyFrom)
                return false;
            ChangeState(newState, reason, customReason);
            open = TakeOpenLink();
        }

        open?.Close();
        return true;
    }

    private ServerLink? TakeOpenLink()
    {
        ServerLink? open = needClose ? null : link;
        needClose = true;
        return open;
    }

    /// <summary>Discards undelivered messages.</summary>
    private void ResetCacheQueue()
    {
        while (GetOneMessage(out BitMemStream? msg))
            ReturnRecvMsg(msg);
    }
}
