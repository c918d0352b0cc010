namespace Engine.Application;

/// <summary>Writes to the log, dropping messages below <see cref="Level"/>: 1 normal, 2 warning, 3 error.</summary>
public static class LeveledLog
{
    /// <summary>The lowest level that is logged; 1 by default.</summary>
    public static int Level
    {
        get => LogDispatcher.Latest.Level;
        set => LogDispatcher.Latest.Level = value;
    }

    /// <summary>Logs an info message if <see cref="Level"/> is 1 or lower.</summary>
    public static void Normal(string text) => Write(1, LogKind.Info, text);

    /// <summary>Logs a warning if <see cref="Level"/> is 2 or lower.</summary>
    public static void Warning(string text) => Write(2, LogKind.Warning, text);

    /// <summary>Logs an error with a stack trace if <see cref="Level"/> is 3 or lower.</summary>
    public static void Error(string text) => Write(3, LogKind.Error, text);

    private static void Write(int level, LogKind kind, string? text)
    {
        LogDispatcher dispatcher = LogDispatcher.Latest;
        if (level >= dispatcher.Level)
            dispatcher.Write(new LogEntry(kind, text ?? "", kind == LogKind.Error ? StackTraces.Here() : "", Leveled: true), null);
    }
}
