using System.Net.WebSockets;
using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using Plugins.ORVKStageWebSocketSDK;

namespace Bench;

/// <summary>Delivers 50,000 websocket frames of 200 bytes to a handler, compared with a loop that only receives them.</summary>
[MemoryDiagnoser]
public class RealtimeBench
{
    private const int Frames = 50_000;

    private readonly byte[] buffer = new byte[8192];
    private readonly Counter handler = new();
    private ChatServer server = null!;
    private ClientWebSocket bare = null!;
    private HeadlessHost host = null!;

    [GlobalSetup]
    public void Start()
    {
        server = new ChatServer(Frames);
        bare = new ClientWebSocket();
        bare.ConnectAsync(new Uri(server.Address), CancellationToken.None).Wait();
        host = new HeadlessHost();
        server.ConnectSession(host, handler);
    }

    [GlobalCleanup]
    public void End()
    {
        host.Dispose();
        bare.Dispose();
        server.Dispose();
    }

    [Benchmark(Baseline = true)]
    public void BareLoop() => Task.Run(async () =>
    {
        await bare.SendAsync(new byte[1], WebSocketMessageType.Binary, endOfMessage: true, CancellationToken.None);
        for (int i = 0; i < Frames; i++)
            await bare.ReceiveAsync(buffer.AsMemory(), CancellationToken.None);
    }).Wait();

    [Benchmark]
    public void Session()
    {
        handler.Received = 0;
        SessionManager.Instance.SendAsync(new byte[1]);
        while (handler.Received < Frames)
        {
            host.Step(0);
            // Sleep, or this loop would contend with the receive thread for the event queue.
            Thread.Sleep(1);
        }
    }

    /// <summary>The cost of a log line below the minimum level, which is paid for every received frame.</summary>
    [Benchmark]
    public void DroppedLogLine() => ORVKWebsocketSDKLog.Log("Bench", $"frame {handler.Received} of {Frames}");

    private sealed class Counter : IMessageHandlerProto
    {
        public int Received;

        public void OnProtoMessage(byte[] proData) => Received++;
    }
}
