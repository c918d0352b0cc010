using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using QUONNetwork;

namespace Bench;

/// <summary>
/// 100,000 messages with 200-byte bodies, as round trips or receive-only, compared with a plain socket loop that splits the same frames.
/// Only 50 are in flight at once, because the client disconnects when a send cannot be accepted.
/// </summary>
[MemoryDiagnoser]
public class GameConnectionBench
{
    private const int Messages = 100_000, InFlight = 50, SentSize = 212, ReceivedSize = 224;

    private readonly byte[] body = new byte[200], half = new byte[SentSize / 2 - 12], frame = new byte[SentSize], buffer = new byte[10240];
    private EchoServer server = null!;
    private Socket bare = null!;
    private HeadlessHost host = null!;
    private NetManager net = null!;
    private int received, buffered;

    [GlobalSetup]
    public void Start()
    {
        server = new EchoServer();
        bare = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        bare.Connect(IPAddress.Loopback, server.Port);
        BinaryPrimitives.WriteInt32LittleEndian(frame, SentSize);
        host = new HeadlessHost();
        net = NetManager.instance;
        net.Connect(IPAddress.Loopback.ToString(), server.Port, null);
        net.RegisterCommonCallback((_, _, _, _, _) => received++);
        host.StepUntil(() => net.IsConnected);
    }

    [GlobalCleanup]
    public void End()
    {
        host.Dispose();
        bare.Dispose();
        server.Dispose();
    }

    [Benchmark(Baseline = true)]
    public void BareBothWays()
    {
        for (int sent = 0, got = 0; got < Messages; got += BareReceive())
        {
            for (; sent < Messages && sent - got < InFlight; sent++)
                bare.Send(frame);
        }
    }

    /// <summary>A plain socket read on a dedicated thread, as the client does, to show the cost of the extra thread alone.</summary>
    [Benchmark]
    public void BareWithReader()
    {
        int got = 0;
        var reader = new Thread(() =>
        {
            while (got < Messages)
                Volatile.Write(ref got, got + BareReceive());
        });
        reader.Start();
        for (int sent = 0; Volatile.Read(ref got) < Messages; Thread.Yield())
        {
            for (; sent < Messages && sent - Volatile.Read(ref got) < InFlight; sent++)
                bare.Send(frame);
        }

        reader.Join();
    }

    [Benchmark]
    public void ClientBothWays()
    {
        received = 0;
        for (int sent = 0; received < Messages; Frame())
        {
            for (; sent < Messages && sent - received < InFlight; sent++)
                net.SendBuffer(1, 0, body, out _);
        }
    }

    /// <summary>Two small messages, of which the server answers only the second: the wait for its answer.</summary>
    [Benchmark]
    public void SmallMessages()
    {
        received = 0;
        net.SendBuffer(1, 0, half, out _);
        net.SendBuffer(1, 0, half, out _);
        while (received == 0)
            Frame();
    }

    [Benchmark]
    public void BareIn()
    {
        bare.Send(EchoServer.BurstRequest(SentSize, Messages));
        for (int got = 0; got < Messages;)
            got += BareReceive();
    }

    [Benchmark]
    public void ClientIn()
    {
        received = 0;
        net.SendBuffer(EchoServer.BurstId, 0, EchoServer.BurstRequest(body.Length, Messages), out _);
        while (received < Messages)
            Frame();
    }

    private void Frame()
    {
        int before = received;
        host.Step(0);
        // Yield when idle, or this loop would compete with the receive thread for a core.
        if (received == before)
            Thread.Yield();
    }

    /// <summary>Receives the available bytes, keeps any partial message and returns the number of complete messages.</summary>
    private int BareReceive()
    {
        buffered += bare.Receive(buffer.AsSpan(buffered));
        int start = 0, count = 0;
        for (int length; buffered - start >= 4 && (length = BinaryPrimitives.ReadInt32LittleEndian(buffer.AsSpan(start))) <= buffered - start; count++)
            start += length;
        buffer.AsSpan(start, buffered - start).CopyTo(buffer);
        buffered -= start;
        return count;
    }

    /// <summary>An allocation-free server that sends one reply per message, or a whole burst when a message requests it.</summary>
    private sealed class EchoServer : IDisposable
    {
        public const ushort BurstId = 0xFFFF;

        private readonly TcpListener listener = new(IPAddress.Loopback, 0);

        public EchoServer()
        {
            listener.Start();
            _ = Task.Run(async () =>
            {
                while (true)
                {
                    Socket client = await listener.AcceptSocketAsync();
                    new Thread(() => Serve(client)) { IsBackground = true }.Start();
                }
            });
        }

        public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

        /// <summary>Builds a message, or a message body, that requests a burst of <paramref name="count"/> replies.</summary>
        public static byte[] BurstRequest(int size, int count)
        {
            byte[] message = new byte[size];
            BinaryPrimitives.WriteUInt16LittleEndian(message.AsSpan(4), BurstId);
            BinaryPrimitives.WriteInt32LittleEndian(message.AsSpan(size - 4), count);
            return message;
        }

        public void Dispose() => listener.Dispose();

        private static void Serve(Socket client)
        {
            client.NoDelay = true;
            byte[] requests = new byte[SentSize * InFlight], replies = new byte[ReceivedSize * InFlight];
            for (int i = 0; i < replies.Length; i += ReceivedSize)
                BinaryPrimitives.WriteInt32LittleEndian(replies.AsSpan(i), ReceivedSize);
            for (int got = 0, count; (count = client.Receive(requests.AsSpan(got), SocketFlags.None, out _)) > 0;)
            {
                got += count;
                int whole = got / SentSize;
                if (whole == 0)
                    continue;
                int more = BinaryPrimitives.ReadUInt16LittleEndian(requests.AsSpan(4)) == BurstId
                    ? BinaryPrimitives.ReadInt32LittleEndian(requests.AsSpan(SentSize - 4))
                    : whole;
                for (int sent = 0; sent < more; sent += InFlight)
                    client.Send(replies.AsSpan(0, Math.Min(InFlight, more - sent) * ReceivedSize));
                requests.AsSpan(whole * SentSize, got - whole * SentSize).CopyTo(requests);
                got -= whole * SentSize;
            }
        }
    }
}
