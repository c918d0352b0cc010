using System.Globalization;
using System.Text;
using Engine.Application;

namespace Engine.Native;

/// <summary>Writes a report for each unhandled exception to "crashes" in the persistent folder.</summary>
public static class CrashReporter
{
    private const int KeptLines = 50;

    private static readonly Lock gate = new();
    private static readonly Queue<LogEntry> lines = new();
    private static int level = 1;
    private static bool debug, watching;
    private static string appId = "", deviceId = "", server = "";

    static CrashReporter() => App.Ended += static () =>
    {
        lock (gate)
        {
            lines.Clear();
            level = 1;
            debug = false;
            appId = "";
            deviceId = "";
            server = "";
        }
    };

    /// <summary>Selects the recent log entries that a report includes: 0 for all, 1 (the default) for errors only.</summary>
    public static void SetLevel(int level) => CrashReporter.level = level;

    /// <summary>Sets whether the reporter logs its output folder when it starts.</summary>
    public static void SetDebug(bool on) => debug = on;

    /// <summary>Sets the server URL recorded in each report. Reports are not uploaded.</summary>
    public static void SetServer(string address) => server = address ?? "";

    /// <summary>Sets the application id recorded in each report and calls <see cref="Monitor"/>.</summary>
    public static void Start(string appId)
    {
        CrashReporter.appId = appId ?? "";
        Monitor();
    }

    /// <summary>Starts watching for unhandled exceptions and buffering recent log entries. Safe to call repeatedly.</summary>
    public static void Monitor()
    {
        Log.Written -= Keep;
        Log.Written += Keep;
        lock (gate)
        {
            if (!watching)
                AppDomain.CurrentDomain.UnhandledException += static (_, e) => Report(e.ExceptionObject);
            watching = true;
        }

        if (debug)
            Log.Info($"Crashes are reported to {Folder}.");
    }

    /// <summary>Sets the device id recorded in each report.</summary>
    public static void SetDeviceId(string id) => deviceId = id ?? "";

    private static string Folder => Folders.Persistent + "/crashes";

    /// <summary>Writes a crash report and returns its path, or null if it can't be written.</summary>
    internal static string? Report(object error)
    {
        try
        {
            DateTime now = DateTime.UtcNow;
            var text = new StringBuilder();
            text.AppendLine(CultureInfo.InvariantCulture, $"Time: {now:yyyy-MM-dd HH:mm:ss} UTC");
            text.AppendLine($"Program: {appId} {App.Version} on {App.Platform}").AppendLine($"Device: {deviceId}").AppendLine($"Server: {server}");
            text.AppendLine().AppendLine(error.ToString());
            lock (gate)
            {
                foreach (LogEntry line in lines)
                    text.AppendLine().Append(LogDispatcher.Line(line));
            }

            Directory.CreateDirectory(Folder);
            string path = $"{Folder}/{now.ToString("yyyyMMdd-HHmmss-fff", CultureInfo.InvariantCulture)}-{Guid.NewGuid().ToString("N")[..8]}.txt";
            File.WriteAllText(path, text.ToString());
            return path;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Console.Error.WriteLine($"The crash could not be reported: {e.Message}");
            return null;
        }
    }

    private static void Keep(LogEntry entry)
    {
        if (level > 0 && entry.Kind is LogKind.Info or LogKind.Warning)
            return;
        lock (gate)
        {
            if (lines.Count == KeptLines)
                lines.Dequeue();
            lines.Enqueue(entry);
        }
    }
}
