using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Json.Nodes;
using Engine.Application;
using EngineLog = Engine.Application.Log;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// The mail SDK's log. A line goes to a file per player and day, to the console and, while the remote setting "biSwitch" is on, to the event log.
/// Any thread may log; disk and network are used only by the log's own threads.
/// </summary>
public static class ORVKMailSDKLog
{
    public const string TAG_MAIL_ERROR = "TAG_STAGE_MAILSDK_ERROR";
    public const string TAG_MAIL_INFO = "TAG_STAGE_MAILSDK_INFO";
    public const string TAG_MAIL_UPDATE = "TAG_STAGE_MAILSDK_MAILUPDATE";
    public const string TAG_MAIL_PLAYEROUT = "TAG_STAGE_MAILSDK_PLAYEROUT";
    public const int LOG_DELETE_DAYS = 15;

    private const long FirstUploadDate = 20240101;
    private const string ConsolePrefix = "[orvkQeStageMailSDK]::";

    /// <summary>Whether lines go to the console.</summary>
    public static bool DEBUG = ORVKBuildConfig.DEBUG;

    /// <summary>Whether lines go to the log file.</summary>
    public static bool WRITE_FILELOG = true;

    private static readonly LogFileWriter file = new();
    private static readonly EventLogSender events = new();
    private static readonly ConcurrentQueue<DotLogFormat> spareRecords = [];

    private static string? logDir;

    // Fixed at first use: a session that runs past midnight stays in one file.
    private static string? logDate;

    static ORVKMailSDKLog() => MailShutdown.Register();

    private static string Today => LogArchive.Day(Time.UtcNow.ToLocalTime());

    private static string Now => Time.UtcNow.ToLocalTime().ToString("yyyy-MM-dd HH:mm:ss:fff", CultureInfo.InvariantCulture);

    /// <summary>Logs an info line; <paramref name="bDot"/> asks for a copy in the event log.</summary>
    public static void Log(string? message, bool bDot = false)
    {
        string line = Record($"{Now}: {message}", TAG_MAIL_INFO, bDot);
        if (DEBUG)
            EngineLog.Info(ConsolePrefix + line);
    }

    /// <summary>Logs a warning; <paramref name="bDot"/> asks for a copy in the event log.</summary>
    public static void LogWarning(string? message, bool bDot = false)
    {
        string line = Record($"{Now}: {message}", TAG_MAIL_INFO, bDot);
        if (DEBUG)
            EngineLog.Warning(ConsolePrefix + line);
    }

    /// <summary>Logs an error, by default with a copy in the event log. <paramref name="showDebug"/> has no effect.</summary>
    public static void LogError(string? message, bool showDebug = true, bool bDot = true)
    {
        string now = Now, line = Record($"{now}: error {message}", TAG_MAIL_ERROR, bDot);
        if (MailController.getInstance().IsUIDebuging)
            ORVKStageMailSDK.PostCallBackToMainSyc(ShowErrorLogCallBack, line);
        if (DEBUG)
            EngineLog.Error($"{ConsolePrefix}{now}: {message}");
    }

    /// <summary>Adds a text, or any other object as JSON, to the event log only. <paramref name="bIsNowDot"/> posts it at once, blocking the caller.</summary>
    public static void AddLogDot(string _DotTag, object? message, bool bIsNowDot = false)
    {
        if (!ConfigManager.getConfig().getBiSwitch())
            return;
        try
        {
            string? text = message switch
            {
                null or string => (string?)message,
                JsonNode tree => tree.ToJsonString(Json.Options(JsonStyle.Members)),
                _ => MailJson.Write(message),
            };
            if (string.IsNullOrEmpty(text))
                return;
            string line = $"{Now}: {text}";
            if (bIsNowDot)
                EventLogSender.Send(_DotTag, line);
            else
                events.Add((_DotTag, line));
        }
        catch (Exception e)
        {
            LogError("ORVKMailSDKLog:AddLogDot--err:" + e);
        }
    }

    public static void HandleDebugLogShow(bool bShow) => DEBUG = bShow;

    public static void SetWriteFileLog(bool bWrite) => WRITE_FILELOG = bWrite;

    /// <summary>Starts writing to the current player's log file, beginning with the lines logged so far, and deletes the player's old log files.</summary>
    public static void handleStart()
    {
        logDir = PlayerFolder();
        LogArchive.DeleteOlderThan(logDir, LOG_DELETE_DAYS);
        file.Start(LogArchive.FileOf(logDir, logDate ??= Today));
    }

    /// <summary>Writes the pending lines and stops both threads.</summary>
    public static void handleEnd()
    {
        file.Stop();
        events.Stop();
    }

    /// <summary>Starts sending the event log if "biSwitch" is on, and otherwise drops its pending entries.</summary>
    public static void LogDotStart()
    {
        if (ConfigManager.getConfig().getBiSwitch())
            events.Start();
        else
            events.Clear();
    }

    /// <summary>Creates a zip archive that holds one file.</summary>
    public static void CompressFile(string sourceFile, string zipPath) => LogArchive.Compress(sourceFile, zipPath);

    /// <summary>Takes a pooled record, whose fields still hold their last values. Give it back with <see cref="ReturnDotLogFormat"/>.</summary>
    public static DotLogFormat GetDotLogFormat() => spareRecords.TryDequeue(out DotLogFormat? record) ? record : new DotLogFormat();

    public static void ReturnDotLogFormat(DotLogFormat record) => spareRecords.Enqueue(record);

    /// <summary>If the remote settings name a day, uploads that day's log file.</summary>
    internal static void UploadLogFile()
    {
        long date = ConfigManager.getConfig().GetUploadLogDate();
        if (date >= FirstUploadDate)
            LogArchive.Upload(logDir ??= PlayerFolder(), date.ToString(CultureInfo.InvariantCulture));
    }

    internal static void Reset()
    {
        handleEnd();
        file.Clear();
        spareRecords.Clear();
        logDir = null;
        logDate = null;
        DEBUG = ORVKBuildConfig.DEBUG;
        WRITE_FILELOG = true;
    }

    private static string Record(string line, string eventTag, bool toEventLog)
    {
        logDate ??= Today;
        if (WRITE_FILELOG)
            file.Add(line);
        if (toEventLog && ConfigManager.getConfig().getBiSwitch())
            events.Add((eventTag, line));
        return line;
    }

    private static string PlayerFolder() =>
        ConfigManager.getPersistence(MailController.getInstance().roleId.ToString(CultureInfo.InvariantCulture)).getUserCacheDir();

    private static void ShowErrorLogCallBack(object? line)
    {
        if (MailController.getInstance().IsUIDebuging)
            CustomEventManager.GetInstance().DispachEvent(CustomEventType.OnNotifyErrorLog, line);
    }
}
