using System.Globalization;
using System.Text;
using Engine.Application;

namespace Engine.Native;

/// <summary>Writes a file for each crash, into "crashes" in the persistent folder.</summary>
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
            (level, debug, appId, deviceId, server) = (1, false, "", "", "");
        }
    };

    /// <summary>How much of the log a report holds: 0 the last lines, 1 only errors among them.</summary>
    public static void SetLevel(int level) => CrashReporter.level = level;

    /// <summary>Whether it says in the log what it does.</summary>
    public static void SetDebug(bool on) => debug = on;

    /// <summary>Where reports belong; it stands in each one.</summary>
    public static void SetServer(string address) => server = address ?? "";

    /// <summary>Names the program and begins.</summary>
    public static void Start(string appId)
    {
        CrashReporter.appId = appId ?? "";
        Monitor();
    }

    /// <summary>Watches for errors that nobody catches, and for what is logged before them.</summary>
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

    /// <summary>Names the device in reports.</summary>
    public static void SetDeviceId(string id) => deviceId = id ?? "";

    private static string Folder => Folders.Persistent + "/crashes";

    /// <summary>Writes the file of a crash; gives its path, or null when even that fails.</summary>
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
                    text.AppendLine().Append(LogBook.Line(line));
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
