using System.Buffers.Binary;
using System.Collections.Concurrent;
using System.Net.Sockets;
using System.Threading.Channels;

namespace Services.Game;

/// <summary>One client's connection to the game server.</summary>
public sealed class GameClient
{
    private const int MaxRecorded = 1000;

    private readonly Socket socket;
    private readonly ConcurrentQueue<GameMessage> messages = new();
    private readonly Channel<byte[]> outgoing = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
    private int lastSequence;

    internal GameClient(Socket socket)
    {
        this.socket = socket;
        socket.NoDelay = true;
    }

    /// <summary>The most recent messages received from the client, oldest first.</summary>
    public IReadOnlyList<GameMessage> Messages => [.. messages];

    /// <summary>Fault: sends each byte in a separate write.</summary>
    public bool ByteByByte { get; set; }

    /// <summary>Whether the connection has ended.</summary>
    public bool IsClosed { get; private set; }

    public void Send(GameMessage message) => Send(message.Write(Interlocked.Increment(ref lastSequence)));

    /// <summary>Sends raw bytes, such as several messages in one write or a malformed frame.</summary>
    public void Send(byte[] bytes) => outgoing.Writer.TryWrite(bytes);

    /// <summary>Closes the connection gracefully after the queued data has been sent.</summary>
    public void Close() => outgoing.Writer.TryComplete();

    /// <summary>Fault: resets the connection.</summary>
    public void Cut()
    {
        // A linger time of 0 makes the socket send a TCP reset.
        socket.Close(0);
    }

    internal async Task Run(Action<GameClient, GameMessage> answer)
    {
        Task sending = SendAll();
        try
        {
            await using var stream = new BufferedStream(new NetworkStream(socket), 1 << 16);
            byte[] lengthPrefix = new byte[4];
            while (await stream.ReadAtLeastAsync(lengthPrefix, lengthPrefix.Length, throwOnEndOfStream: false) == lengthPrefix.Length)
            {
                byte[] frame = new byte[BinaryPrimitives.ReadInt32LittleEndian(lengthPrefix) - lengthPrefix.Length];
                await stream.ReadExactlyAsync(frame);
                GameMessage message = GameMessage.Read(frame);
                messages.Enqueue(message);
                if (messages.Count > MaxRecorded)
                    messages.TryDequeue(out _);
                answer(this, message);
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException or SocketException or OverflowException or ArgumentOutOfRangeException)
        {
            // The client disconnected or sent a malformed frame; either ends the connection.
        }

        outgoing.Writer.TryComplete();
        await sending;
        IsClosed = true;
    }

    private async Task SendAll()
    {
        try
        {
            await foreach (byte[] bytes in outgoing.Reader.ReadAllAsync())
            {
                int length = ByteByByte ? 1 : bytes.Length;
                for (int i = 0; i < bytes.Length; i += length)
                    await socket.SendAsync(bytes.AsMemory(i, length));
            }

            socket.Shutdown(SocketShutdown.Send);
        }
        catch (Exception e) when (e is ObjectDisposedException or SocketException)
        {
            // The client disconnected, which is not an error.
        }
    }
}
