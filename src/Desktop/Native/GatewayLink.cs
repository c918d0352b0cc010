using System.Globalization;
using System.Net.WebSockets;
using System.Text;
using Engine.Application;
using Engine.Web;
using Google.Protobuf;
using Tidewell;

namespace Desktop.Native;

/// <summary>
/// A WebSocket connection to the realtime gateway that reconnects until it is disposed or the account logs in elsewhere.
/// Callbacks run on thread-pool threads.
/// </summary>
internal sealed class GatewayLink : IDisposable
{
    private const int ReceiveSize = 8192;

    private static readonly TimeSpan heartbeatInterval = TimeSpan.FromSeconds(20), handshakeTimeout = TimeSpan.FromSeconds(30);

    private readonly CancellationTokenSource ended = new();
    private readonly Uri url;
    private readonly Action<PvData> onEnvelope;
    private readonly Action<string>? onText;
    private volatile bool isReplaced;

    /// <summary>The delay before a failed connection or request is retried.</summary>
    public static TimeSpan RetryDelay =>
        TimeSpan.FromSeconds(double.TryParse(Settings.Text("Kit.RetrySeconds"), CultureInfo.InvariantCulture, out double seconds) ? seconds : 5);

    /// <summary>Starts connecting to a gateway URL that includes the signed query. The callbacks receive binary and text messages respectively.</summary>
    public GatewayLink(string url, Action<PvData> onEnvelope, Action<string>? onText = null)
    {
        this.url = new Uri(url);
        this.onEnvelope = onEnvelope;
        this.onText = onText;
        Task.Run(RunConnectionLoop).Forget();
    }

    /// <summary>True if the envelope is the gateway's login confirmation.</summary>
    public static bool IsLoginConfirmation(PvData envelope) =>
        envelope is { Module: "net", Type: 3, Data: { } data } && data.TryUnpack(out PvCommandInfo command) && command.Type == 1;

    public void Dispose() => ended.Cancel();

    private async Task RunConnectionLoop()
    {
        while (!isReplaced)
        {
            using var lost = CancellationTokenSource.CreateLinkedTokenSource(ended.Token);
            try
            {
                // Ends the connection when a ping stays unanswered. After a change of network, it would look open for many minutes.
                using var socket = new ClientWebSocket { Options = { KeepAliveTimeout = TimeSpan.FromSeconds(20) } };
                socket.Options.SetRequestHeader("User-Agent", WebRequest.UserAgent);
                lost.CancelAfter(handshakeTimeout);
                await socket.ConnectAsync(url, lost.Token);
                lost.CancelAfter(Timeout.InfiniteTimeSpan);
                await await Task.WhenAny(Receive(socket, lost.Token), SendHeartbeats(socket, lost.Token));
            }
            catch (Exception e)
            {
                if (!ended.IsCancellationRequested)
                    Log.Warning($"Lost the connection to {url.Authority}, reconnecting: {e.GetBaseException().Message}");
            }

            // The receive loop or the heartbeat loop has ended; stop the other one.
            lost.Cancel();

            await Task.Delay(RetryDelay, ended.Token);
        }

        // Another login would throw the other computer out, which would then do the same.
        Log.Warning($"The account has logged in elsewhere. {url.Authority} stays disconnected until the next login here.");
    }

    private async Task Receive(ClientWebSocket socket, CancellationToken stop)
    {
        byte[] buffer = new byte[ReceiveSize];
        var message = new MemoryStream();
        while (true)
        {
            ValueWebSocketReceiveResult part = await socket.ReceiveAsync(buffer.AsMemory(), stop);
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
                HandleBinary(bytes);
        }
    }

    private void HandleBinary(byte[] frame)
    {
        try
        {
            PvData envelope = PvData.Parser.ParseFrom(frame);
            onEnvelope(envelope);
            // The game's own chat session logs in with the same account, on this computer. In a chat frame, another player may have written this.
            if (envelope is { Module: "net", Data: { } data } && data.TryUnpack(out PvOtherLogin other) && other.DeviceName != Environment.MachineName)
                isReplaced = true;
        }
        catch (InvalidProtocolBufferException e)
        {
            Log.Warning($"{url.Authority} sent a malformed frame: {e.Message}");
        }
    }

    private static async Task SendHeartbeats(ClientWebSocket socket, CancellationToken stop)
    {
        using var timer = new PeriodicTimer(heartbeatInterval);
        while (await timer.WaitForNextTickAsync(stop))
        {
            byte[] heartbeat = new PvData { RequestId = Guid.NewGuid().ToString(), Module = "net", Type = -1 }.ToByteArray();
            await socket.SendAsync(heartbeat, WebSocketMessageType.Binary, endOfMessage: true, stop);
        }
    }
}
