using System.Globalization;
using Engine.Application;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>A command to the service, sent as JSON text.</summary>
[Serializable]
public class CmdReq<T>
{
    // Static in a generic class, so each payload type has its own counter.
    private static long lastRequestId;

    public string? requestId;
    public string? cmd;
    public string? sendTime;
    public string? serverTime;
    public string? modelId;
    public T? o;

    static CmdReq() => App.Ended += static () => lastRequestId = 0;

    public CmdReq()
    {
    }

    public CmdReq(string? cmd, long sendTime, T? o)
        : this(generateRequestId(), cmd, sendTime, o)
    {
    }

    public CmdReq(string? requestId, string? cmd, long sendTime, T? o)
    {
        this.requestId = requestId;
        this.cmd = cmd;
        this.sendTime = sendTime.ToString(CultureInfo.InvariantCulture);
        this.o = o;
    }

    public static string generateRequestId() => lastRequestId++.ToString(CultureInfo.InvariantCulture);

    public string? getRequestId() => requestId;
}
