using System.Collections.Concurrent;
using System.Net.WebSockets;
using System.Text;
using Engine.Application;
using Engine.Web;
using ClientState = System.Net.WebSockets.WebSocketState;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>
/// The session's websocket. It connects, receives and sends on the thread pool,
/// and queues its events until the main thread calls <see cref="UpdateConnection"/>.
/// </summary>
public class WebSocket : IWebSocket
{
    private const string TAG = "WebSocketTAG";
    private const int ReceiveSize = 8192;
    private const float CloseTimeoutSeconds = 5;
    private const float HandshakeTimeoutSeconds = 30;
    // Ends the connection when a ping stays unanswered. After a change of network, it would look open for many minutes.
    private const int KeepAliveTimeoutSeconds = 20;

    // Guards socket, sendQueue and isSendTaskRunning.
    private readonly Lock sendQueueLock = new();
    private readonly Queue<SendBuffer> sendQueue = new();
    private readonly ConcurrentQueue<EventArgs> eventQueue = new();
    private ClientWebSocket? socket;
    private volatile bool isForceClose;
    private int reconnectCount;
    private readonly int reConnectWaitTime = 5000;
    private bool isSendTaskRunning;
    private volatile bool abandoned;
    // The server didn't answer the close frame in time. What the cut socket then reports isn't an error.
    private volatile bool hasTimedOut;
    private bool isDelivering;
    private readonly SessionManager session;

    public WebSocket()
        : this(SessionManager.Instance)
    {
    }

    internal WebSocket(SessionManager session) => this.session = session;

    public event EventHandler<OpenEventArgs>? OnOpen;
    public event EventHandler<CloseEventArgs>? OnClose;
    public event EventHandler<ErrorEventArgs>? OnError;
    public event EventHandler<MessageEventArgs>? OnMessage;

    /// <summary>The gateway URL, without the signed query string.</summary>
    public string Address { get; private set; } = "";

    /// <summary>True from the first reconnect attempt on; never reset.</summary>
    public bool IsReconnected { get; private set; }

    /// <summary>True if the connection ended with a close frame from the server.</summary>
    public bool IsForceClose => isForceClose;
    public bool isOpening => Socket?.State == ClientState.Open;
    public bool isConnectting => Socket?.State is ClientState.None or ClientState.Connecting;
    internal bool HasSocket => Socket != null;

    /// <summary>True from the first listener's <see cref="OnOpen"/> to the end of the connection.</summary>
    internal bool HasRaisedOpen { get; private set; }

    /// <summary>True from <see cref="CloseAsync"/> to the end of the connection.</summary>
    internal bool IsClosing { get; private set; }

    public string State => Socket?.State.ToString() ?? "socket is null!";

    public WebSocketState ReadyState => Socket?.State switch
    {
        ClientState.Connecting => WebSocketState.Connecting,
        ClientState.Open => WebSocketState.Open,
        ClientState.CloseSent or ClientState.CloseReceived => WebSocketState.Closing,
        _ => WebSocketState.Closed,
    };

    private ClientWebSocket? Socket
    {
        get
        {
            lock (sendQueueLock)
                return socket;
        }
    }

    /// <summary>Starts connecting in the background. If already connected or connecting, queues an error event and returns false.</summary>
    public bool ConnectAsync(string address)
    {
        Address = address;
        ORVKWebsocketSDKLog.Log("BeginConnectServer,address:" + address);
        if (NewSocket() is not { } client)
        {
            HandleError(new InvalidOperationException("Socket is busy."));
            return false;
        }

        HasRaisedOpen = IsClosing = hasTimedOut = false;
        string uri = address + session.connectParam;
        _ = Task.Run(() => Run(client, uri));
        AbortUnanswered(client).Forget();
        return true;
    }

    /// <summary>
    /// Sends a close frame if the connection is open, discarding unsent messages. The connection ends when the server replies, or after 5 seconds.
    /// </summary>
    public void CloseAsync()
    {
        if (!isOpening || IsClosing)
            return;
        IsClosing = true;
        SendClose();
        AbortLater().Forget();
    }

    public bool SendAsync(byte[]? data)
    {
        if (!isOpening || data == null)
            return false;
        SendBufferAsync(new SendBuffer(data, WebSocketMessageType.Binary));
        return true;
    }

    public bool SendAsync(string? data)
    {
        if (!isOpening || data == null)
            return false;
        SendBufferAsync(new SendBuffer(Encoding.UTF8.GetBytes(data), WebSocketMessageType.Text));
        return true;
    }

    /// <summary>Raises the queued events in order on the calling thread. A listener's exception is logged.</summary>
    public void UpdateConnection()
    {
        if (isDelivering)
            return;
        isDelivering = true;
        try
        {
            // What a listener causes, such as the error of connecting twice, waits for the next frame.
            for (int left = eventQueue.Count; left > 0 && eventQueue.TryDequeue(out EventArgs? record); left--)
                Deliver(record);
        }
        finally
        {
            isDelivering = false;
        }
    }

    /// <summary>Reconnects to the same URL after 5 seconds of real time.</summary>
    public void TryReconnect()
    {
        reconnectCount++;
        if (string.IsNullOrEmpty(Address))
        {
            ORVKWebsocketSDKLog.Error(TAG, "尝试重连，地址为空");
            return;
        }

        ORVKWebsocketSDKLog.Log(TAG, $"TryReconnect number ：{reconnectCount}.");
        Reconnect().Forget();
    }

    public void HandleOpen() => HandleEvent(new OpenEventArgs());

    public void HandleMessage(Opcode opcode, byte[] rawData) => HandleEvent(new MessageEventArgs(opcode, rawData));

    public void HandleClose(ushort code, string? reason)
    {
        ORVKWebsocketSDKLog.Log($"webdocket OnClose, code: {code}, reason: {reason}");
        HandleEvent(new CloseEventArgs(code, reason));
    }

    public void HandleError(Exception exception)
    {
        ORVKWebsocketSDKLog.Log("webdocket OnError, error: " + exception.Message);
        HandleEvent(new ErrorEventArgs(exception.Message));
    }

    public void SocketDispose()
    {
        lock (sendQueueLock)
        {
            sendQueue.Clear();
            socket?.Dispose();
            socket = null;
        }
    }

    /// <summary>
    /// Detaches the connection from its session: it raises no more events and never reconnects.
    /// An open socket is closed now, a connecting one as soon as it opens. If the server doesn't answer within 5 seconds, the connection is cut.
    /// </summary>
    internal void Abandon()
    {
        abandoned = true;
        eventQueue.Clear();
        SendClose();
        AbortLater().Forget();
    }

    private void SendClose()
    {
        if (isOpening)
            SendBufferAsync(new SendBuffer([], WebSocketMessageType.Close));
    }

    /// <summary>Ends the current socket after the close timeout. The session then sees the same as if the server had answered the close frame.</summary>
    private async Task AbortLater()
    {
        if (Socket is not { } closing)
            return;
        await Await.RealSeconds(CloseTimeoutSeconds);
        if (Socket != closing)
            return;
        isForceClose = hasTimedOut = true;
        // Unlike Dispose, this also ends a pending handshake.
        closing.Abort();
    }

    /// <summary>Ends a handshake that the gateway doesn't answer, so that the session reports the failure and tries again.</summary>
    private static async Task AbortUnanswered(ClientWebSocket client)
    {
        await Await.RealSeconds(HandshakeTimeoutSeconds);
        if (client.State == ClientState.Connecting)
            client.Abort();
    }

    private ClientWebSocket? NewSocket()
    {
        lock (sendQueueLock)
            return socket != null ? null : socket = new ClientWebSocket { Options = { KeepAliveTimeout = TimeSpan.FromSeconds(KeepAliveTimeoutSeconds) } };
    }

    private async Task Run(ClientWebSocket client, string uri)
    {
        try
        {
            ORVKWebsocketSDKLog.Log("connect to : " + uri);
            client.Options.SetRequestHeader("User-Agent", WebRequest.UserAgent);
            await client.ConnectAsync(new Uri(uri), CancellationToken.None);
        }
        catch (Exception e)
        {
            if (!abandoned)
                Log.Warning($"Connect Task Begin ...,err:{e.GetBaseException().Message}");
            HandleError(e);
            End((ushort)CloseStatusCode.Abnormal, e.Message);
            return;
        }

        isForceClose = false;
        reconnectCount = 0;
        HandleOpen();
        // Abandon sets the flag, then checks the socket; here the socket opens, then the flag is checked. So at least one of them closes it.
        if (abandoned)
            SendClose();
        await Receive(client);
    }

    private async Task Receive(ClientWebSocket client)
    {
        string? closeReason = "";
        ushort closeCode = 0;
        bool isClosed = false;
        byte[] buffer = new byte[ReceiveSize];
        var message = new MemoryStream();
        try
        {
            while (!isClosed)
            {
                ORVKWebsocketSDKLog.Log(TAG, "Receive socket....");
                ValueWebSocketReceiveResult part = await client.ReceiveAsync(buffer.AsMemory(), CancellationToken.None);
                byte[] bytes;
                if (part.EndOfMessage && message.Length == 0)
                {
                    bytes = buffer.AsSpan(0, part.Count).ToArray();
                }
                else
                {
                    message.Write(buffer, 0, part.Count);
                    if (!part.EndOfMessage)
                        continue;
                    bytes = message.ToArray();
                    message.SetLength(0);
                }

                switch (part.MessageType)
                {
                    case WebSocketMessageType.Text:
                        HandleMessage(Opcode.Text, bytes);
                        break;
                    case WebSocketMessageType.Binary:
                        HandleMessage(Opcode.Binary, bytes);
                        break;
                    case WebSocketMessageType.Close:
                        ORVKWebsocketSDKLog.Log(TAG, "Receive close....");
                        isClosed = true;
                        closeCode = (ushort)(client.CloseStatus ?? 0);
                        closeReason = client.CloseStatusDescription;
                        isForceClose = true;
                        break;
                }
            }
        }
        catch (Exception e)
        {
            if (!hasTimedOut)
                HandleError(e);
            closeCode = (ushort)CloseStatusCode.Abnormal;
            closeReason = e.Message;
        }

        End(closeCode, closeReason);
    }

    // Dispose the socket before raising OnClose, so that a handler can reconnect.
    private void End(ushort code, string? reason)
    {
        SocketDispose();
        HandleClose(code, reason);
    }

    private void SendBufferAsync(SendBuffer buffer)
    {
        lock (sendQueueLock)
        {
            if (isSendTaskRunning)
            {
                if (buffer.type == WebSocketMessageType.Close)
                    sendQueue.Clear();
                sendQueue.Enqueue(buffer);
                return;
            }

            sendQueue.Enqueue(buffer);
            isSendTaskRunning = true;
        }

        _ = Task.Run(DrainSendQueue);
    }

    private async Task DrainSendQueue()
    {
        while (NextToSend() is var (client, buffer))
        {
            try
            {
                if (buffer.type == WebSocketMessageType.Close)
                    await client.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, "Normal Closure", CancellationToken.None);
                else
                    await client.SendAsync(buffer.data.AsMemory(), buffer.type, endOfMessage: true, CancellationToken.None);
            }
            catch (Exception e)
            {
                // Keep looping: this socket has failed, but the queue may already hold messages for a reconnected one.
                if (!hasTimedOut)
                    HandleError(e);
            }
        }
    }

    // The send task decides to stop under the lock, so a message queued at that moment is either dequeued here or starts a new task.
    private (ClientWebSocket Client, SendBuffer Buffer)? NextToSend()
    {
        lock (sendQueueLock)
        {
            if (socket is { State: ClientState.Open } client && sendQueue.TryDequeue(out SendBuffer buffer))
                return (client, buffer);
            isSendTaskRunning = false;
            return null;
        }
    }

    private void HandleEvent(EventArgs record)
    {
        if (!abandoned)
            eventQueue.Enqueue(record);
    }

    private void Deliver(EventArgs record)
    {
        switch (record)
        {
            case CloseEventArgs:
                HasRaisedOpen = IsClosing = false;
                Raise(ref OnClose, new CloseEventArgs());
                break;
            case OpenEventArgs:
                HasRaisedOpen = true;
                Raise(ref OnOpen, new OpenEventArgs());
                break;
            case ErrorEventArgs error:
                Raise(ref OnError, error);
                break;
            case MessageEventArgs message:
                Raise(ref OnMessage, message);
                break;
        }
    }

    private void Raise<T>(ref EventHandler<T>? listeners, T record) =>
        Callbacks.Run(ref listeners, (sender: this, record), static (listener, state) => listener(state.sender, state.record));

    private async Task Reconnect()
    {
        await Await.RealSeconds(reConnectWaitTime / 1000f);
        if (abandoned)
            return;
        IsReconnected = true;
        ConnectAsync(Address);
    }

    private readonly record struct SendBuffer(byte[] data, WebSocketMessageType type);
}
