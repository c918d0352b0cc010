using System.Runtime.CompilerServices;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The text of a line of the lowest kind. It is put together only when somebody wants it: such lines stand on the way of every message.</summary>
[InterpolatedStringHandler]
internal ref struct LogText
{
    private DefaultInterpolatedStringHandler text;

    public LogText(int literalLength, int formattedCount, out bool isWanted)
    {
        IsWanted = isWanted = ORVKWebsocketSDKLog.Wants(ELogLevel.LOG);
        if (isWanted)
            text = new DefaultInterpolatedStringHandler(literalLength, formattedCount);
    }

    public bool IsWanted { get; }

    public void AppendLiteral(string value) => text.AppendLiteral(value);

    public void AppendFormatted<T>(T value) => text.AppendFormatted(value);

    /// <summary>To be taken once.</summary>
    public override string ToString() => text.ToStringAndClear();
}
