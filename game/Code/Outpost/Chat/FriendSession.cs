using System.Net.WebSockets;
using Engine.Application;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;

namespace Outpost;

/// <summary>Simulates a friend on another machine, with a WebSocket of its own and the minimum of the protocol.</summary>
internal sealed class FriendSession : IChatSession
{
    private const string Offline = "No connection to the chat server. Open the chat again to retry.";

    private readonly ClientWebSocket socket = new();
    private readonly CancellationTokenSource leaving = new();

    public async void Connect(string userId, Action<byte[]> received, Action<bool, string> stateChanged)
    {
        string query = SessionManager.Instance.CreatUrlParams(CommonDataSDK.AppId!, userId, CommonDataSDK.ServerId, 0, 0, 0);
        try
        {
            await socket.ConnectAsync(new Uri(DomainConfigV2.GET_WEBSOCKET_URL + query), leaving.Token);
            stateChanged(true, "Connected");
            while (await Receive() is { } frame)
                received(frame);
            stateChanged(false, Offline);
        }
        catch (WebSocketException e)
        {
            Log.Info("The friend's chat session failed: " + e.Message);
            stateChanged(false, Offline);
        }
        catch (OperationCanceledException)
        {
            // The panel is closed.
        }
        finally
        {
            socket.Dispose();
        }
    }

    public async void Send(byte[] frame)
    {
        try
        {
            await socket.SendAsync(frame, WebSocketMessageType.Binary, endOfMessage: true, leaving.Token);
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException)
        {
            // The receive loop reports the lost connection to the player.
            Log.Info("The friend's chat line was not sent: " + e.Message);
        }
    }

    // The connection may just be made and not be in use yet, so its own method disposes of it.
    public void Leave() => leaving.Cancel();

    /// <summary>Receives one complete message; null when the gateway has closed the connection.</summary>
    private async Task<byte[]?> Receive()
    {
        byte[] buffer = new byte[4096];
        using var message = new MemoryStream();
        while (true)
        {
            WebSocketReceiveResult part = await socket.ReceiveAsync(buffer, leaving.Token);
            if (part.MessageType == WebSocketMessageType.Close)
                return null;
            message.Write(buffer, 0, part.Count);
            if (part.EndOfMessage)
                return message.ToArray();
        }
    }
}
