namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>A connection that tells its events when the main thread asks for them.</summary>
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

/// <summary>How far a connection is.</summary>
public enum WebSocketState : ushort
{
    Connecting = 0,
    Open = 1,
    Closing = 2,
    Closed = 3,
}
