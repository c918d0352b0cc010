namespace QUONNetwork;

/// <summary>Timeouts of the game connection.</summary>
public static class QUONNetDefine
{
    /// <summary>In milliseconds.</summary>
    public const int SocketReceiveTimeout = 15000;
    /// <summary>In milliseconds.</summary>
    public const int SocketSendTimeout = 15000;
    /// <summary>In seconds. Enforced by game code, not by the connection.</summary>
    public const float LoginConnectTimeOut = 15;
}
