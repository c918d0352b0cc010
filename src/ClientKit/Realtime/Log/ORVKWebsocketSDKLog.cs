using ClientKit;
using Engine.Application;
using EngineLog = Engine.Application.Log;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The realtime session's log. By default only warnings and errors are written, and only to a file. Any thread may log.</summary>
public static class ORVKWebsocketSDKLog
{
    public const int MAX_LOG_LENGTH = LineFiles.MaxFileBytes;

    private static bool fileLog = true;
    private static bool consoleLog;
    private static Lazy<LineFiles> files = new(OpenFiles);

    static ORVKWebsocketSDKLog() => App.Ended += Reset;

    /// <summary>The minimum level that is written.</summary>
    public static ELogLevel LogLevel { get; private set; } = ELogLevel.WARN;

    public static void SetLogLevel(ELogLevel logLevel) => LogLevel = logLevel;

    public static void SetConsoleLog(bool log) => consoleLog = log;

    public static bool GetConsoleLog() => consoleLog;

    public static void DisableConsoleLog() => consoleLog = false;

    public static void DisableFileLog() => fileLog = false;

    public static void Log(string? message) => Write(ELogLevel.LOG, null, message);

    public static void Log(string? TAG, string? message) => Write(ELogLevel.LOG, TAG ?? "", message);

    public static void Log(string? TAG, object? message)
    {
        if (IsEnabled(ELogLevel.LOG))
            Log(TAG, message?.ToString());
    }

    public static void Info(string? message) => Write(ELogLevel.INFO, null, message);

    public static void Info(string? TAG, string? message) => Write(ELogLevel.INFO, TAG ?? "", message);

    public static void Warn(string? TAG, string? warn) => Write(ELogLevel.WARN, TAG ?? "", warn);

    public static void Warn(string? TAG, object? warn)
    {
        if (IsEnabled(ELogLevel.WARN))
            Warn(TAG, warn?.ToString());
    }

    public static void Error(string? error) => Write(ELogLevel.ERROR, null, error);

    public static void Error(string? TAG, string? error) => Write(ELogLevel.ERROR, TAG ?? "", error);

    public static void Error(string? TAG, object? error)
    {
        if (IsEnabled(ELogLevel.ERROR))
            Error(TAG, error?.ToString());
    }

    /// <summary>Queues an already formatted line for the log file.</summary>
    public static void FileLog(string data)
    {
        // Don't open the log during shutdown: a background thread may get here after the persistent folder is unavailable.
        if (files.IsValueCreated || !App.IsQuitting)
            files.Value.Add(data);
    }

    /// <summary>Stops logging to the file. Lines already queued are still written.</summary>
    public static void Close() => files.Value.Close(dropWaiting: false);

    /// <summary>True if a line of this level would reach the console or the file.</summary>
    internal static bool IsEnabled(ELogLevel level) => LogLevel <= level && (fileLog || consoleLog);

    private static void Write(ELogLevel level, string? tag, string? message)
    {
        if (!IsEnabled(level))
            return;
        int thread = Environment.CurrentManagedThreadId;
        TimeSpan now = Time.UtcNow.ToLocalTime().TimeOfDay;
        if (consoleLog)
        {
            string head = $"<color=red>[WEBSOCKETSDK]</color><color=green>[T-{thread:D3}]</color><color=yellow>[{now}]</color>";
            WriteConsole(level, tag == null ? $"{head} {message}" : $"{head}<color=blue>[{tag}]</color> {message}");
        }

        if (fileLog)
        {
            // The prefix shows the configured minimum level, not the level of this line.
            string head = $"[{LogLevel}] [T-{thread:D3}] [{now}]";
            FileLog(tag == null ? $"{head} {message}" : $"{head} [{tag}] {message}");
        }
    }

    private static void WriteConsole(ELogLevel level, string line)
    {
        switch (level)
        {
            case ELogLevel.ERROR:
                EngineLog.Error(line);
                break;
            case ELogLevel.WARN:
                EngineLog.Warning(line);
                break;
            default:
                EngineLog.Info(line);
                break;
        }
    }

    private static LineFiles OpenFiles() =>
        new(Folders.Persistent + "/orvkWebsocketSdK/WebsocketSdkLog_", static path => EngineLog.Warning("orvkWebsocketSDKLogPath:" + path));

    private static void Reset()
    {
        if (files.IsValueCreated)
            files.Value.Finish();
        files = new(OpenFiles);
        LogLevel = ELogLevel.WARN;
        consoleLog = false;
        fileLog = true;
    }
}

/// <summary>Log levels in ascending severity. As a minimum level, NONE lets everything through.</summary>
public enum ELogLevel
{
    NONE = 0,
    LOG = 1,
    INFO = 2,
    WARN = 3,
    ERROR = 4,
    FATAL = 5,
}
