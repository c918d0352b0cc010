using ClientKit;
using Engine.Application;
using EngineLog = Engine.Application.Log;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The log of the realtime session: warnings and errors go to files from the start, everything else as it is switched on.</summary>
public static class ORVKWebsocketSDKLog
{
    public const int MAX_LOG_LENGTH = LineFiles.FullLength;

    private static bool fileLog = true;
    private static bool consoleLog;
    private static Lazy<LineFiles> files = new(OpenFiles);

    static ORVKWebsocketSDKLog() => App.Ended += Reset;

    /// <summary>The lowest kind that is written.</summary>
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
        if (Wants(ELogLevel.LOG))
            Log(TAG, message?.ToString());
    }

    public static void Info(string? message) => Write(ELogLevel.INFO, null, message);

    public static void Info(string? TAG, string? message) => Write(ELogLevel.INFO, TAG ?? "", message);

    public static void Warn(string? TAG, string? warn) => Write(ELogLevel.WARN, TAG ?? "", warn);

    public static void Warn(string? TAG, object? warn)
    {
        if (Wants(ELogLevel.WARN))
            Warn(TAG, warn?.ToString());
    }

    public static void Error(string? error) => Write(ELogLevel.ERROR, null, error);

    public static void Error(string? TAG, string? error) => Write(ELogLevel.ERROR, TAG ?? "", error);

    public static void Error(string? TAG, object? error)
    {
        if (Wants(ELogLevel.ERROR))
            Error(TAG, error?.ToString());
    }

    /// <summary>Queues a finished line for the file.</summary>
    public static void FileLog(string data)
    {
        // Threads that outlive the game find no folder to write to.
        if (files.IsValueCreated || !App.IsQuitting)
            files.Value.Add(data);
    }

    /// <summary>Ends the file output once all lines so far are written.</summary>
    public static void Close() => files.Value.Close(dropWaiting: false);

    internal static void Log(LogText message)
    {
        if (message.IsWanted)
            Log(message.ToString());
    }

    internal static void Log(string TAG, LogText message)
    {
        if (message.IsWanted)
            Log(TAG, message.ToString());
    }

    /// <summary>Whether a line of this kind would come out anywhere.</summary>
    internal static bool Wants(ELogLevel kind) => LogLevel <= kind && (fileLog || consoleLog);

    private static void Write(ELogLevel kind, string? tag, string? message)
    {
        if (!Wants(kind))
            return;
        int thread = Environment.CurrentManagedThreadId;
        TimeSpan now = Time.UtcNow.ToLocalTime().TimeOfDay;
        if (consoleLog)
        {
            string head = $"<color=red>[WEBSOCKETSDK]</color><color=green>[T-{thread:D3}]</color><color=yellow>[{now}]</color>";
            WriteConsole(kind, tag == null ? $"{head} {message}" : $"{head}<color=blue>[{tag}]</color> {message}");
        }

        if (fileLog)
        {
            // The level is the configured one, not the line's own.
            string head = $"[{LogLevel}] [T-{thread:D3}] [{now}]";
            FileLog(tag == null ? $"{head} {message}" : $"{head} [{tag}] {message}");
        }
    }

    private static void WriteConsole(ELogLevel kind, string line)
    {
        switch (kind)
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

/// <summary>The kinds of lines, and the lowest that is written.</summary>
public enum ELogLevel
{
    NONE = 0,
    LOG = 1,
    INFO = 2,
    WARN = 3,
    ERROR = 4,
    FATAL = 5,
}
