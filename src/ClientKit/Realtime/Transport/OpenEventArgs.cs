namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The connection is open.</summary>
public class OpenEventArgs : EventArgs
{
    public override string ToString() => "";
}
