namespace QUONNetwork;

/// <summary>A change of the connection's state that the game has still to hear of.</summary>
public struct NetStateChangeInfo
{
    public NetState oldState;
    public NetState newState;
    public ENetStateChangeReason changeReason;
    public int? customReason;
    public object? tag;
}
