/*
 * Runs one websocket with two loops that work at the same time: Receive joins fragments into
 * messages, and SendAll writes whatever the outgoing queue holds. The public send methods only add
 * to that queue, so they return at once and a single loop writes to the socket in queue order. Run
 * starts both loops and ends when the client closes or disconnects; binary messages go to its
 * callback, while text is kept in Texts.
 */
using System.Collections.Concurrent;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Services.Gateway;

/// <summary>One client's connection to the gateway.</summary>
public sealed class GatewaySession
{
    private readonly HttpContext context;
    private readonly WebSocket socket;
    private readonly Channel<(byte[] Bytes, WebSocketMessageType Type, int Parts)> outgoing =
        Channel.CreateUnbounded<(byte[], WebSocketMessageType, int)>(new() { SingleReader = true });
    private readonly ConcurrentQueue<string> texts = new();
    /// <summary>
    /// Null while reading is allowed. Volatile because the receive loop reads it while other
    /// threads may set it.
    /// </summary>
    private volatile TaskCompletionSource? stall;

    internal GatewaySession(int number, HttpContext context, WebSocket socket)
    {
        Number = number;
        Query = context.Request.Query;
        this.context = context;
        this.socket = socket;
    }

    /// <summary>The session's sequence number within its gateway, starting at 1.</summary>
    public int Number { get; }

    /// <summary>The query parameters of the client's handshake.</summary>
    public IQueryCollection Query { get; }
    public string UserId => Query["user-id"].ToString();
    public int Heartbeats { get; private set; }

    /// <summary>The text frames received from the client.</summary>
    public IReadOnlyList<string> Texts => [.. texts];

    /// <summary>Sends a binary message, split into <paramref name="parts"/> websocket fragments.</summary>
    public void Send(byte[] frame, int parts = 1) => outgoing.Writer.TryWrite((frame, WebSocketMessageType.Binary, parts));

    /// <summary>
    /// Text goes out as one fragment. Once Run has completed the queue, TryWrite returns false and
    /// the message is dropped.
    /// </summary>
    public void Send(string text) => outgoing.Writer.TryWrite((Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, 1));

    /// <summary>Sends a close frame after the queued messages.</summary>
    public void Close() => outgoing.Writer.TryWrite(([], WebSocketMessageType.Close, 1));

    /// <summary>Fault: aborts the connection without a close frame.</summary>
    public void Cut()
    {
        try
        {
            context.Abort();
        }
        catch (ObjectDisposedException)
        {
            // The client has already disconnected.
        }
    }

    /// <summary>Fault: stops reading until <see cref="Resume"/> but keeps the connection open.</summary>
    public void Stall() => stall = new(TaskCreationOptions.RunContinuationsAsynchronously);

    public void Resume()
    {
        // The local copy keeps the task reachable after the field is cleared. Without a stall,
        // Resume does nothing.
        TaskCompletionSource? stalled = stall;
        stall = null;
        stalled?.SetResult();
    }

    /// <summary>
    /// Reached through the frame callback, which the receive loop runs for one message at a time,
    /// so the plain increment is enough.
    /// </summary>
    internal void CountHeartbeat() => Heartbeats++;

    internal async Task Run(Action<GatewaySession, byte[]> onFrame)
    {
        // Started before reading, so messages queued before Run, such as a greeting, go out
        // without waiting for the client.
        Task sending = SendAll();
        try
        {
            await Receive(onFrame);
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException or IOException)
        {
            // The client disconnected, which is not an error.
        }

        // Lets SendAll finish what is queued and then leave its loop; otherwise the await below
        // could wait forever on an open queue.
        outgoing.Writer.TryComplete();
        await sending;
    }

    private async Task Receive(Action<GatewaySession, byte[]> onFrame)
    {
        byte[] buffer = new byte[8192];
        var message = new MemoryStream();
        while (true)
        {
            ValueWebSocketReceiveResult part = await socket.ReceiveAsync(buffer.AsMemory(), context.RequestAborted);
            // Checked after a read, so the part that ends a pending read during a stall is held
            // back here and handled after Resume. An aborted request also ends the wait.
            if (stall is { } stalled)
                await stalled.Task.WaitAsync(context.RequestAborted);
            message.Write(buffer, 0, part.Count);
            if (!part.EndOfMessage)
                continue;
            byte[] bytes = message.ToArray();
            // Empties the stream but keeps its memory for the next message; bytes is already a
            // separate copy.
            message.SetLength(0);
            switch (part.MessageType)
            {
                case WebSocketMessageType.Close:
                    // Answers the client's close frame. If this side closed first, SendAll has
                    // already returned and the extra entry stays unsent.
                    Close();
                    return;
                case WebSocketMessageType.Text:
                    texts.Enqueue(Encoding.UTF8.GetString(bytes));
                    break;
                default:
                    // Runs inside the loop, so the next read waits until the callback returns.
                    onFrame(this, bytes);
                    break;
            }
        }
    }

    private async Task SendAll()
    {
        try
        {
            await foreach ((byte[] bytes, WebSocketMessageType type, int parts) in outgoing.Reader.ReadAllAsync(context.RequestAborted))
            {
                if (type == WebSocketMessageType.Close)
                {
                    await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, "Goodbye", context.RequestAborted);
                    // Anything queued after the close entry is not sent, as no data may follow a
                    // close frame.
                    return;
                }

                // Rounds up so that the parts cover all bytes: 10 bytes in 3 parts give a length
                // of 4, sent as 4, 4 and 2.
                int length = (bytes.Length + parts - 1) / parts;
                for (int i = 0; i < parts; i++)
                {
                    int start = i * length;
                    ReadOnlyMemory<byte> part = bytes.AsMemory(start, Math.Min(length, bytes.Length - start));
                    // Only the last fragment carries the end-of-message flag, so the client sees
                    // one message.
                    await socket.SendAsync(part, type, i == parts - 1, context.RequestAborted);
                }
            }
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException or IOException)
        {
            // The client disconnected, which is not an error.
        }
    }
}
