using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Engine.Hosting;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;
using Tidewell;

namespace Bench;

/// <summary>A websocket server that sends prebuilt frames as fast as they are read, so that only the receiver is measured.</summary>
internal sealed class ChatServer : IDisposable
{
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);

    /// <param name="frames">How many frames of 200 bytes each message from the client triggers; above 1,000 a multiple of it.</param>
    public ChatServer(int frames)
    {
        listener.Start();
        var message = new PvData { RequestId = Guid.NewGuid().ToString(), Module = "chat", Type = 1, Data = Any.Pack(new PvMessage { Content = "" }) };
        while (message.CalculateSize() < 200)
            message.AppId += "a";
        byte[] frame = [0x82, 126, 0, 200, .. message.ToByteArray()];
        int perWrite = Math.Min(frames, 1000);
        byte[] batch = [.. Enumerable.Repeat(frame, perWrite).SelectMany(bytes => bytes)];
        _ = Task.Run(async () =>
        {
            while (true)
                _ = Serve(await listener.AcceptTcpClientAsync(), batch, frames / perWrite);
        });
    }

    public string Address => $"ws://{listener.LocalEndpoint}/";

    public void Dispose() => listener.Dispose();

    /// <summary>Connects the realtime session and waits until it is open.</summary>
    public void ConnectSession(HeadlessHost host, IMessageHandlerProto handler)
    {
        DomainConfigV2.SetWebsocketUrl(Address);
        SessionManager.Instance.RegisterProtoHandler(handler);
        bool open = false;
        SessionManager.Instance.Connect(null, "app", "42", 1, () => open = true, null, null, null, null);
        host.StepUntil(() => open);
    }

    private static async Task Serve(TcpClient client, byte[] batch, int times)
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
                    await stream.WriteAsync(batch);
            }
        }
    }
}
