using System.Collections.Concurrent;
using ClientKit;
using Engine.Application;
using EngineLog = Engine.Application.Log;

namespace Plugins.OrvkUtilSDK;

/// <summary>
/// The log shared by the client-kit SDKs. The level and the outputs are set per package name; a package logs nothing until its console
/// or file output is enabled. Any thread may log.
/// </summary>
public static class ORVKUtilSDKLog
{
    public const int MAX_LOG_LENGTH = LineFiles.MaxFileBytes;

    private const string FilePrefix = "CommonLog_";
    private const int DefaultDeleteDays = 7;

    private static readonly ConcurrentDictionary<string, LogLevel> levels = new();
    private static readonly ConcurrentDictionary<string, bool> consoleOpen = new();
    private static readonly ConcurrentDictionary<string, bool> fileOpen = new();
    private static Lazy<LineFiles> files = new(OpenFiles);

    static ORVKUtilSDKLog() => App.Ended += Reset;

    public enum LogLevel
    {
        NONE = 0,
        LOG = 1,
        INFO = 2,
        WARN = 3,
        ERROR = 4,
        FATAL = 5,
    }

    /// <summary>Log files older than this many whole days are deleted whenever a new file is started.</summary>
    public static int LOG_DELETE_DAYS { get; private set; } = DefaultDeleteDays;

    /// <summary>Enables the deletion of log files older than <see cref="LOG_DELETE_DAYS"/>.</summary>
    public static bool enableCleanDirtyLogFiles { get; set; } = true;

    /// <summary>Does nothing; the log initializes itself on first use.</summary>
    public static void Init()
    {
    }

    public static void SetLogLevel(string sdkPackageName, LogLevel logLevel) => levels[sdkPackageName] = logLevel;

    public static void EnableConsoleLog(string sdkPackageName, bool enable)
    {
        if (!enable)
            consoleOpen.TryRemove(sdkPackageName, out _);
        else if (!consoleOpen.TryAdd(sdkPackageName, true))
            EngineLog.Warning($"[ORVKCommonLog]-[EnableConsoleLog]-sdkPackageName : {sdkPackageName} is already open.");
    }

    public static void OpenFileLog(string? sdkPackageName, bool enableFileLog)
    {
        if (string.IsNullOrEmpty(sdkPackageName))
            return;
        if (enableFileLog)
            fileOpen[sdkPackageName] = true;
        else
            fileOpen.TryRemove(sdkPackageName, out _);
    }

    public static void SetLogDeleteDays(int days)
    {
        if (days > 0)
            LOG_DELETE_DAYS = days;
    }

    public static void Log(string? sdkPackageName, string? message) => Write(LogLevel.LOG, sdkPackageName, null, message);

    public static void Log(string? sdkPackageName, string? TAG, string? message) => Write(LogLevel.LOG, sdkPackageName, TAG ?? "", message);

    /// <summary>Logs an object. Despite its name, <paramref name="TAG"/> is the package name.</summary>
    public static void Log(string? TAG, object? message) => Log(TAG, message?.ToString());

    public static void Info(string? sdkPackageName, string? message) => Write(LogLevel.INFO, sdkPackageName, null, message);

    public static void Info(string? sdkPackageName, string? TAG, string? message) => Write(LogLevel.INFO, sdkPackageName, TAG ?? "", message);

    public static void Warn(string? sdkPackageName, string? TAG, string? warn) => Write(LogLevel.WARN, sdkPackageName, TAG ?? "", warn);

    public static void Warn(string? sdkPackageName, string? TAG, object? warn) => Warn(sdkPackageName, TAG, warn?.ToString());

    public static void Error(string? sdkPackageName, string? error) => Write(LogLevel.ERROR, sdkPackageName, null, error);

    public static void Error(string? sdkPackageName, string? TAG, string? error) => Write(LogLevel.ERROR, sdkPackageName, TAG ?? "", error);

    public static void Error(string? sdkPackageName, string? TAG, object? error) => Error(sdkPackageName, TAG, error?.ToString());

    /// <summary>True if the level is at or above the package's minimum, or the package has no minimum.</summary>
    public static bool CheckLogLevel(string? sdkPackageName, LogLevel logLevel) =>
        string.IsNullOrEmpty(sdkPackageName) || !levels.TryGetValue(sdkPackageName, out LogLevel lowest) || logLevel >= lowest && logLevel >= LogLevel.LOG;

    /// <summary>Stops logging to the file for the rest of the run and discards the queued lines.</summary>
    public static void Close() => files.Value.Close(dropWaiting: true);

    /// <summary>True if a line would reach the console or the file. Check it before building an expensive message.</summary>
    internal static bool IsEnabled(string sdkPackageName, LogLevel logLevel) =>
        CheckLogLevel(sdkPackageName, logLevel) && (consoleOpen.ContainsKey(sdkPackageName) || fileOpen.ContainsKey(sdkPackageName));

    private static void Write(LogLevel level, string? package, string? tag, string? message)
    {
        if (string.IsNullOrEmpty(package) || !CheckLogLevel(package, level))
            return;
        if (consoleOpen.ContainsKey(package))
            WriteConsole(level, package, tag, message);
        if (fileOpen.ContainsKey(package))
            WriteFile(level, package, tag, message);
    }

    private static void WriteConsole(LogLevel level, string package, string? tag, string? message)
    {
        string head = $"<color=red>[{package}]</color><color=green>[T-{Environment.CurrentManagedThreadId:D3}]</color><color=yellow>[{TimeOfDay}]</color>";
        string line = tag == null ? $"{head} {message}" : $"{head}<color=cyan>[{tag}]</color> {message}";
        switch (level)
        {
            case LogLevel.ERROR:
                EngineLog.Error(line);
                break;
            case LogLevel.WARN:
                EngineLog.Warning(line);
                break;
            default:
                EngineLog.Info(line);
                break;
        }
    }

    private static void WriteFile(LogLevel level, string package, string? tag, string? message)
    {
        string head = $"[{level}] [{package}] [T-{Environment.CurrentManagedThreadId:D3}] [{TimeOfDay}]";
        files.Value.Add(tag == null ? $"{head} {message}" : $"{head} [{tag}] {message}");
    }

    private static TimeSpan TimeOfDay => Time.UtcNow.ToLocalTime().TimeOfDay;

    private static LineFiles OpenFiles() => new(Folders.Persistent + "/UtilSDKV2/" + FilePrefix, CleanLogFiles);

    private static void CleanLogFiles(string newFile)
    {
        if (!enableCleanDirtyLogFiles)
            return;
        try
        {
            DateTime now = Time.UtcNow;
            foreach (string old in Directory.GetFiles(Path.GetDirectoryName(newFile)!, FilePrefix + "*.txt"))
            {
                if ((now - File.GetLastWriteTimeUtc(old)).Days > LOG_DELETE_DAYS)
                    File.Delete(old);
            }
        }
        catch (Exception e)
        {
            EngineLog.Error($"{nameof(ORVKUtilSDKLog)},exception:{e}");
        }
    }

    private static void Reset()
    {
        levels.Clear();
        consoleOpen.Clear();
        fileOpen.Clear();
        if (files.IsValueCreated)
            files.Value.Finish();
        files = new(OpenFiles);
        LOG_DELETE_DAYS = DefaultDeleteDays;
        enableCleanDirtyLogFiles = true;
    }
}
