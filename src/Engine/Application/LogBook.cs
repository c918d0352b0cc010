namespace Engine.Application;

/// <summary>Receives log entries from any thread, writes them to the output and raises <see cref="Written"/> on the main thread.</summary>
internal sealed class LogBook(Action<LogEntry, object?> output)
{
    // Fallback while no host is running: entries go to standard error and no listener is invoked.
    private static readonly LogBook standardError = new(static (entry, _) => Console.Error.WriteLine(Line(entry)));

    [ThreadStatic] private static bool telling;

    public event Action<LogEntry>? Written;

    public static LogBook Latest => Module<LogBook>.OrNull ?? standardError;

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
            Tell(entry);
        else
            MainThread.Post(() => Tell(entry));
    }

    private void Tell(LogEntry entry)
    {
        // Guard against infinite recursion when a listener logs or throws.
        if (telling || Written == null)
            return;
        telling = true;
        try
        {
            foreach (Action<LogEntry> listener in Delegate.EnumerateInvocationList(Written))
            {
                try
                {
                    listener(entry);
                }
                catch (Exception e)
                {
                    Log.Exception(e);
                }
            }
        }
        finally
        {
            telling = false;
        }
    }
}
