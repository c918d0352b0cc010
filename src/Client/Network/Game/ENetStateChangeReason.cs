namespace QUONNetwork;

/// <summary>What changed the state of the game connection.</summary>
public enum ENetStateChangeReason
{
    InternalClear,
    InternalOnConnectSuccess,
    InternalOnConnectFail,
    InternalSocketInit,
    InternalSocketBeginConnectException,
    InternalSocketHasError,
    InternalRecvMessageHasError,
    InternalSendMessageHasError,
    InternalDisConnect,
    /// <summary>Game code disconnected; the custom reason says why.</summary>
    Custom,
}

/// <summary>Common reasons for game code to disconnect. Any other number is allowed too.</summary>
public enum ENetStateCustomReason
{
    OnApplicationQuit = 1,
    OnConnectTimeout,
    ReturnLogin,
    Gm,
    Clear,
    AccountLogout,
    ReconnectMsgTimeOut,
    OnEnterGameMsgFailForReconnect,
}
