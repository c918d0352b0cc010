namespace Engine.Application;

/// <summary>Receives log entries from any thread, writes them to the output and raises <see cref="Written"/> on the main thread.</summary>
internal sealed class LogDispatcher(Action<LogEntry, object?> output)
{
    // Fallback while no host is running: entries go to standard error and no listener is invoked.
    private static readonly LogDispatcher standardError = new(static (entry, _) => Console.Error.WriteLine(Line(entry)));

    [ThreadStatic] private static bool isRaising;

    public event Action<LogEntry>? Written;

    public static LogDispatcher Latest => Module<LogDispatcher>.OrNull ?? standardError;

    public int Level { get; set; } = 1;

    public static string Line(LogEntry entry) => entry.StackTrace.Length == 0
        ? $"{entry.Kind}: {entry.Text}"
        : $"{entry.Kind}: {entry.Text}{Environment.NewLine}{entry.StackTrace}";

    public void Write(LogEntry entry, object? about)
    {
        output(entry, about);
        if (this == standardError)
            return;
        if (MainThread.IsCurrent)
            RaiseWritten(entry);
        else
            MainThread.Post(() => RaiseWritten(entry));
    }

    private void RaiseWritten(LogEntry entry)
    {
        // Guard against infinite recursion when a listener logs or throws.
        if (isRaising || Written == null)
            return;
        isRaising = true;
        try
        {
            Callbacks.Run(ref Written, entry);
        }
        finally
        {
            isRaising = false;
        }
    }
}
