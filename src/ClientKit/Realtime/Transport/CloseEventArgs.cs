namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Data for <see cref="IWebSocket.OnClose"/>.</summary>
public class CloseEventArgs : EventArgs
{
    public CloseEventArgs()
    {
    }

    public CloseEventArgs(ushort code) => Code = code;

    public CloseEventArgs(CloseStatusCode code)
        : this((ushort)code)
    {
    }

    public CloseEventArgs(ushort code, string? reason)
        : this(code) => Reason = reason;

    public CloseEventArgs(CloseStatusCode code, string? reason)
        : this((ushort)code, reason)
    {
    }

    public ushort Code { get; }
    public string? Reason { get; }
    public bool WasClean { get; set; }
    public CloseStatusCode StatusCode => Enum.IsDefined((CloseStatusCode)Code) ? (CloseStatusCode)Code : CloseStatusCode.Unknown;

    public override string ToString() => $"Code: {Code}, Reason: {Reason}, WasClean: {WasClean}, StatusCode: {StatusCode}";
}

/// <summary>The websocket close codes of RFC 6455.</summary>
public enum CloseStatusCode : ushort
{
    Normal = 1000,
    Away = 1001,
    ProtocolError = 1002,
    UnsupportedData = 1003,
    Undefined = 1004,
    NoStatus = 1005,
    Abnormal = 1006,
    InvalidData = 1007,
    PolicyViolation = 1008,
    TooBig = 1009,
    MandatoryExtension = 1010,
    ServerError = 1011,
    TlsHandshakeFailure = 1015,
    Unknown = 65534,
}
