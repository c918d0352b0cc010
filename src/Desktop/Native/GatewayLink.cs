using System.Net.WebSockets;
using System.Text;
using Engine.Application;
using Google.Protobuf;
using Tidewell;

namespace Desktop.Native;

/// <summary>A connection to the realtime gateway that comes back by itself. It lives on threads of the pool until it is disposed.</summary>
internal sealed class GatewayLink : IDisposable
{
    private const int ReceiveSize = 8192;

    private static readonly TimeSpan heartbeatTime = TimeSpan.FromSeconds(20);
    private static readonly TimeSpan retryTime = TimeSpan.FromSeconds(5);

    private readonly CancellationTokenSource ended = new();
    private readonly Uri address;
    private readonly Action<PvData> onEnvelope;
    private readonly Action<string>? onText;

    /// <summary>Begins to connect.</summary>
    /// <param name="address">The gateway with its signed query.</param>
    /// <param name="onEnvelope">Takes the binary frames.</param>
    /// <param name="onText">Takes the text frames.</param>
    public GatewayLink(string address, Action<PvData> onEnvelope, Action<string>? onText = null)
    {
        this.address = new Uri(address);
        this.onEnvelope = onEnvelope;
        this.onText = onText;
        Task.Run(StayConnected).Forget();
    }

    /// <summary>Whether an envelope is the gateway's word that the session is logged in.</summary>
    public static bool SaysLoggedIn(PvData envelope) =>
        envelope is { Module: "net", Type: 3, Data: { } data } && data.TryUnpack(out PvCommandInfo command) && command.Type == 1;

    public void Dispose() => ended.Cancel();

    private async Task StayConnected()
    {
        while (true)
        {
            try
            {
                using var socket = new ClientWebSocket();
                await socket.ConnectAsync(address, ended.Token);
                using var heartbeat = new Timer(_ => Beat(socket), null, heartbeatTime, heartbeatTime);
                await Receive(socket);
            }
            catch (Exception e) when (e is not OperationCanceledException)
            {
                Log.Warning($"The connection to {address.Authority} is lost, the next try follows: {e.Message}");
            }

            await Task.Delay(retryTime, ended.Token);
        }
    }

    private async Task Receive(ClientWebSocket socket)
    {
        byte[] buffer = new byte[ReceiveSize];
        var message = new MemoryStream();
        while (true)
        {
            ValueWebSocketReceiveResult part = await socket.ReceiveAsync(buffer.AsMemory(), ended.Token);
            message.Write(buffer, 0, part.Count);
            if (!part.EndOfMessage)
                continue;
            if (part.MessageType == WebSocketMessageType.Close)
                return;
            byte[] bytes = message.ToArray();
            message.SetLength(0);
            if (part.MessageType == WebSocketMessageType.Text)
                onText?.Invoke(Encoding.UTF8.GetString(bytes));
            else
                onEnvelope(PvData.Parser.ParseFrom(bytes));
        }
    }

    private static void Beat(ClientWebSocket socket)
    {
        if (socket.State == WebSocketState.Open)
            socket.SendAsync(new PvData { RequestId = Guid.NewGuid().ToString(), Module = "net", Type = -1 }.ToByteArray(),
                WebSocketMessageType.Binary, endOfMessage: true, CancellationToken.None);
    }
}
