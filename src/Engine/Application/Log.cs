namespace Engine.Application;

/// <summary>The log. Writing never waits.</summary>
public static class Log
{
    /// <summary>Comes on the main thread with every entry: inside the call there, in the next frame for other threads.</summary>
    public static event Action<LogEntry> Written
    {
        add => LogBook.Latest.Written += value;
        remove => LogBook.Latest.Written -= value;
    }

    /// <summary>For the record.</summary>
    public static void Info(string text, object? about = null) => Write(LogKind.Info, text, about);

    /// <summary>Something looks odd.</summary>
    public static void Warning(string text, object? about = null) => Write(LogKind.Warning, text, about);

    /// <summary>Something went wrong.</summary>
    public static void Error(string text, object? about = null) => Write(LogKind.Error, text, about);

    /// <summary>A caught error: its type and message, and where it was thrown.</summary>
    public static void Exception(Exception e, object? about = null)
    {
        ArgumentNullException.ThrowIfNull(e);
        LogBook.Latest.Write(new LogEntry(LogKind.Exception, $"{e.GetType().Name}: {e.Message}", StackTrace(e), false), about);
    }

    /// <summary>Where the caller is: a line for each call.</summary>
    public static string StackTrace() => StackTraces.Here();

    /// <summary>Where an error was thrown, in the same form; for one never thrown, where the caller is.</summary>
    public static string StackTrace(Exception e)
    {
        ArgumentNullException.ThrowIfNull(e);
        return e.StackTrace == null ? StackTraces.Here() : StackTraces.Of(e);
    }

    private static void Write(LogKind kind, string? text, object? about) =>
        LogBook.Latest.Write(new LogEntry(kind, text ?? "", kind == LogKind.Error ? StackTraces.Here() : "", false), about);
}
