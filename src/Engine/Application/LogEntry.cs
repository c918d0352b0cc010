namespace Engine.Application;

/// <summary>One message in the log.</summary>
/// <param name="Kind">The severity.</param>
/// <param name="Text">The message.</param>
/// <param name="StackTrace">The stack trace of an error or exception; otherwise empty.</param>
/// <param name="Leveled">Whether the entry was written through <see cref="LeveledLog"/>.</param>
public sealed record LogEntry(LogKind Kind, string Text, string StackTrace, bool Leveled);

/// <summary>The severity of a log entry.</summary>
public enum LogKind
{
    /// <summary>An operation failed.</summary>
    Error,
    /// <summary>An assertion failed.</summary>
    Assert,
    /// <summary>Something unexpected that the application can recover from.</summary>
    Warning,
    /// <summary>An informational message.</summary>
    Info,
    /// <summary>A caught exception.</summary>
    Exception,
}
