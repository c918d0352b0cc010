using System.Threading.Channels;

namespace Engine.Application;

/// <summary>Prints log entries on a background thread, so that a slow terminal never blocks the caller.</summary>
internal sealed class LogPrinter : IDisposable
{
    private readonly Channel<LogEntry> lines = Channel.CreateUnbounded<LogEntry>(new() { SingleReader = true });
    private readonly Thread printer;

    public LogPrinter()
    {
        printer = new Thread(Print) { IsBackground = true, Name = "Log" };
        printer.Start();
    }

    public void Write(LogEntry entry) => lines.Writer.TryWrite(entry);

    /// <summary>Flushes the queued entries, waiting at most one second.</summary>
    public void Dispose()
    {
        lines.Writer.TryComplete();
        printer.Join(1000);
    }

    private void Print()
    {
        while (lines.Reader.WaitToReadAsync().AsTask().GetAwaiter().GetResult())
        {
            while (lines.Reader.TryRead(out LogEntry? entry))
            {
                try
                {
                    (entry.Kind is LogKind.Info or LogKind.Warning ? Console.Out : Console.Error).WriteLine(LogDispatcher.Line(entry));
                }
                catch (Exception e) when (e is IOException or UnauthorizedAccessException)
                {
                    // The disk with the log file is full, or the terminal or the output is closed.
                }
            }
        }
    }
}
