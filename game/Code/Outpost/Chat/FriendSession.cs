using System.Net.WebSockets;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;

namespace Outpost;

/// <summary>The session of a friend who sits at another machine. It knows just enough of the protocol to talk.</summary>
internal sealed class FriendSession : IChatSession
{
    private readonly ClientWebSocket socket = new();
    private readonly CancellationTokenSource leaving = new();

    public async void Connect(string userId, Action<byte[]> take, Action<string> tell)
    {
        string query = SessionManager.Instance.CreatUrlParams(CommonDataSDK.AppId!, userId, CommonDataSDK.ServerId, 0, 0, 0);
        try
        {
            await socket.ConnectAsync(new Uri(DomainConfigV2.GET_WEBSOCKET_URL + query), leaving.Token);
            tell("Connected");
            while (await Receive() is { } frame)
                take(frame);
            tell("Closed");
        }
        catch (WebSocketException e)
        {
            tell(e.Message);
        }
        catch (OperationCanceledException)
        {
            // The panel is closed.
        }
    }

    public async void Send(byte[] frame)
    {
        if (socket.State == System.Net.WebSockets.WebSocketState.Open)
            await socket.SendAsync(frame, WebSocketMessageType.Binary, true, leaving.Token);
    }

    public void Leave()
    {
        leaving.Cancel();
        socket.Dispose();
    }

    /// <summary>A whole message; null when the gateway has said goodbye.</summary>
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
