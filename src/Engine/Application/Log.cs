namespace Engine.Application;

/// <summary>The application log. Safe to call from any thread; never blocks on output.</summary>
public static class Log
{
    /// <summary>Raised on the main thread for every entry: synchronously if logged there, in the next frame if logged on another thread.</summary>
    /// <remarks>Entries that a handler logs do not raise the event again.</remarks>
    public static event Action<LogEntry> Written
    {
        add => LogDispatcher.Latest.Written += value;
        remove => LogDispatcher.Latest.Written -= value;
    }

    /// <summary>Logs an informational message.</summary>
    public static void Info(string text, object? about = null) => Write(LogKind.Info, text, about);

    /// <summary>Logs a warning.</summary>
    public static void Warning(string text, object? about = null) => Write(LogKind.Warning, text, about);

    /// <summary>Logs an error with the caller's stack trace.</summary>
    public static void Error(string text, object? about = null) => Write(LogKind.Error, text, about);

    /// <summary>Logs an error in a content file. A stack trace would only show how it was loaded.</summary>
    internal static void ContentError(string text) => LogDispatcher.Latest.Write(new LogEntry(LogKind.Error, text, "", Leveled: false), null);

    /// <summary>Logs an exception's type, message and stack trace, followed by those of its causes.</summary>
    public static void Exception(Exception e, object? about = null)
    {
        ArgumentNullException.ThrowIfNull(e);
        string text = $"{e.GetType().Name}: {e.Message}", trace = StackTrace(e);
        for (Exception? cause = e.InnerException; cause != null; cause = cause.InnerException)
        {
            text += $"{Environment.NewLine}Caused by {cause.GetType().Name}: {cause.Message}";
            // The innermost cause's frames come first: they tell where it went wrong.
            trace = cause.StackTrace == null ? trace : StackTrace(cause) + Environment.NewLine + trace;
        }

        LogDispatcher.Latest.Write(new LogEntry(LogKind.Exception, text, trace, Leveled: false), about);
    }

    /// <summary>The caller's stack trace, one line per frame.</summary>
    public static string StackTrace() => StackTraces.Here();

    /// <summary>An exception's stack trace, one line per frame; the caller's if the exception was never thrown.</summary>
    public static string StackTrace(Exception e)
    {
        ArgumentNullException.ThrowIfNull(e);
        return e.StackTrace == null ? StackTraces.Here() : StackTraces.Of(e);
    }

    private static void Write(LogKind kind, string? text, object? about) =>
        LogDispatcher.Latest.Write(new LogEntry(kind, text ?? "", kind == LogKind.Error ? StackTraces.Here() : "", Leveled: false), about);
}
