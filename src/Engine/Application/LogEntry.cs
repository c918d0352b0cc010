namespace Engine.Application;

/// <summary>A line of the log.</summary>
/// <param name="Kind">How bad it is.</param>
/// <param name="Text">What happened.</param>
/// <param name="StackTrace">Where, for errors; else empty.</param>
/// <param name="Leveled">Whether it came through <see cref="LeveledLog"/>.</param>
public sealed record LogEntry(LogKind Kind, string Text, string StackTrace, bool Leveled);

/// <summary>How bad a log entry is.</summary>
public enum LogKind
{
    /// <summary>Something went wrong.</summary>
    Error,
    /// <summary>An assumption does not hold.</summary>
    Assert,
    /// <summary>Something looks odd.</summary>
    Warning,
    /// <summary>For the record.</summary>
    Info,
    /// <summary>A caught error.</summary>
    Exception,
}
