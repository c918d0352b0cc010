using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text;
using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;
using Tidewell;

namespace Bench;

/// <summary>Delivers 50,000 websocket frames of 200 bytes to a handler, compared with a loop that only receives them.</summary>
[MemoryDiagnoser]
public class RealtimeBench
{
    private const int Frames = 50_000;

    private readonly byte[] buffer = new byte[8192];
    private readonly Counter handler = new();
    private Sender sender = null!;
    private ClientWebSocket bare = null!;
    private HeadlessHost host = null!;

    [GlobalSetup]
    public void Start()
    {
        sender = new Sender(Frames);
        bare = new ClientWebSocket();
        bare.ConnectAsync(new Uri(sender.Address), CancellationToken.None).Wait();
        host = new HeadlessHost();
        DomainConfigV2.SetWebsocketUrl(sender.Address);
        SessionManager.Instance.RegisterProtoHandler(handler);
        bool open = false;
        SessionManager.Instance.Connect(null, "app", "42", 1, () => open = true, null, null, null, null);
        host.StepUntil(() => open);
    }

    [GlobalCleanup]
    public void End()
    {
        host.Dispose();
        bare.Dispose();
        sender.Dispose();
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

    /// <summary>A websocket server that sends prebuilt frames as fast as they are read, so that only the receiver is measured.</summary>
    private sealed class Sender : IDisposable
    {
        private readonly TcpListener listener = new(IPAddress.Loopback, 0);

        public Sender(int frames)
        {
            listener.Start();
            var message = new PvData { RequestId = Guid.NewGuid().ToString(), Module = "chat", Type = 1, Data = Any.Pack(new PvMessage { Content = "" }) };
            while (message.CalculateSize() < 200)
                message.AppId += "a";
            byte[] frame = [0x82, 126, 0, 200, .. message.ToByteArray()];
            byte[] thousand = [.. Enumerable.Repeat(frame, 1000).SelectMany(bytes => bytes)];
            _ = Task.Run(async () =>
            {
                while (true)
                    _ = Serve(await listener.AcceptTcpClientAsync(), thousand, frames / 1000);
            });
        }

        public string Address => $"ws://{listener.LocalEndpoint}/";

        public void Dispose() => listener.Dispose();

        private static async Task Serve(TcpClient client, byte[] thousand, int times)
        {
            using (client)
            {
                NetworkStream stream = client.GetStream();
                byte[] request = new byte[4096];
                int length = await stream.ReadAsync(request);
                string key = Encoding.ASCII.GetString(request, 0, length).Split("Sec-WebSocket-Key: ")[1].Split('\r')[0];
                string accept = Convert.ToBase64String(SHA1.HashData(Encoding.ASCII.GetBytes(key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11")));
                await stream.WriteAsync(Encoding.ASCII.GetBytes(
                    $"HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: {accept}\r\n\r\n"));
                // Any data from the client triggers the next burst.
                while (await stream.ReadAsync(request) > 0)
                {
                    for (int i = 0; i < times; i++)
                        await stream.WriteAsync(thousand);
                }
            }
        }
    }
}
