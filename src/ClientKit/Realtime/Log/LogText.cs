using System.Runtime.CompilerServices;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Formats a LOG-level line only if that level is enabled. Such lines are logged for every message, so a disabled one must not allocate.</summary>
[InterpolatedStringHandler]
internal ref struct LogText
{
    private DefaultInterpolatedStringHandler text;

    public LogText(int literalLength, int formattedCount, out bool isEnabled)
    {
        IsEnabled = isEnabled = ORVKWebsocketSDKLog.IsEnabled(ELogLevel.LOG);
        if (isEnabled)
            text = new DefaultInterpolatedStringHandler(literalLength, formattedCount);
    }

    public bool IsEnabled { get; }

    public void AppendLiteral(string value) => text.AppendLiteral(value);

    public void AppendFormatted<T>(T value) => text.AppendFormatted(value);

    /// <summary>Returns the line and releases the buffer, so call it only once.</summary>
    public override string ToString() => text.ToStringAndClear();
}
