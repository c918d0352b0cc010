namespace QUONNetwork;

/// <summary>A state change queued for delivery on the main thread.</summary>
public struct NetStateChangeInfo
{
    public NetState oldState;
    public NetState newState;
    public ENetStateChangeReason changeReason;
    public int? customReason;
    public object? tag;
}
