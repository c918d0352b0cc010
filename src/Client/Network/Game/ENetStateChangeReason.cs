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
    /// <summary>The game, for a reason of its own.</summary>
    Custom,
}

/// <summary>Why the game disconnects. It may also give any other number.</summary>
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
