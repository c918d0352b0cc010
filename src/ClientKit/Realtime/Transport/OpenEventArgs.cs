namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Data for <see cref="IWebSocket.OnOpen"/>.</summary>
public class OpenEventArgs : EventArgs
{
    public override string ToString() => "";
}
