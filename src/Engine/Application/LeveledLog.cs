namespace Engine.Application;

/// <summary>A log that leaves out what is below its level: 1 normal, 2 warning, 3 error.</summary>
public static class LeveledLog
{
    /// <summary>The lowest level that is written; 1 at the start.</summary>
    public static int Level
    {
        get => LogBook.Latest.Level;
        set => LogBook.Latest.Level = value;
    }

    /// <summary>Level 1.</summary>
    public static void Normal(string text) => Write(1, LogKind.Info, text);

    /// <summary>Level 2.</summary>
    public static void Warning(string text) => Write(2, LogKind.Warning, text);

    /// <summary>Level 3.</summary>
    public static void Error(string text) => Write(3, LogKind.Error, text);

    private static void Write(int level, LogKind kind, string? text)
    {
        LogBook book = LogBook.Latest;
        if (level >= book.Level)
            book.Write(new LogEntry(kind, text ?? "", kind == LogKind.Error ? StackTraces.Here() : "", true), null);
    }
}
