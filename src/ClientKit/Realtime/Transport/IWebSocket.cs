namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>A websocket that queues its events and raises them when <see cref="UpdateConnection"/> is called.</summary>
public interface IWebSocket
{
    bool ConnectAsync(string address);
    void CloseAsync();
    bool SendAsync(byte[] data);
    void UpdateConnection();
    bool SendAsync(string data);
    string Address { get; }
    WebSocketState ReadyState { get; }
    event EventHandler<OpenEventArgs> OnOpen;
    event EventHandler<CloseEventArgs> OnClose;
    event EventHandler<ErrorEventArgs> OnError;
    event EventHandler<MessageEventArgs> OnMessage;
}

public enum WebSocketState : ushort
{
    Connecting = 0,
    Open = 1,
    Closing = 2,
    Closed = 3,
}
