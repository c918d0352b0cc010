using Engine.Application;
using Plugins.OrvkUtilSDK;

namespace ClientKit;

/// <summary>Writes log lines to numbered files on a background thread. The thread exits when its file is full; the next line starts a new one.</summary>
/// <param name="prefix">The start of each file's path; a timestamp and the file number are appended.</param>
/// <param name="opening">Invoked on the writer thread with the path of each file before it is created.</param>
internal sealed class LineFiles(string prefix, Action<string> opening)
{
    /// <summary>The file size in bytes at which the log rolls over to a new file.</summary>
    public const int MaxFileBytes = 52_428_800;

    private const int IdleMilliseconds = 1000;
    private const int PauseMilliseconds = 60_000;

    private readonly Lock gate = new();
    private readonly LinkedBlockingQueue<string> waiting = new();
    private readonly ManualResetEventSlim closed = new();
    private readonly string session = Stamp(Time.UtcNow.ToLocalTime());
    private Task? writer;
    private int nextFile;
    private long pausedUntil;

    /// <summary>Queues a line. It is dropped after <see cref="Close"/> and for a minute after an I/O error.</summary>
    public void Add(string line)
    {
        lock (gate)
        {
            if (closed.IsSet || Environment.TickCount64 < pausedUntil)
                return;
            waiting.Offer(line);
            if (writer is null or { IsCompleted: true })
                writer = Task.Factory.StartNew(WriteOrPause, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);
        }
    }

    /// <summary>Stops accepting lines. Queued lines are still written unless <paramref name="dropWaiting"/> is true.</summary>
    public void Close(bool dropWaiting)
    {
        lock (gate)
        {
            closed.Set();
            if (dropWaiting)
                waiting.Clear();
        }
    }

    /// <summary>Stops accepting lines and blocks until the queued ones are written.</summary>
    public void Finish()
    {
        Close(dropWaiting: false);
        if (writer is { } last)
            Task.WaitAny(last);
    }

    private static string Stamp(DateTime now) =>
        $"{now.Year}_{now.Month}_{now.Day}_{now.Hour}_{now.Minute}_{now.Second}_{now.Millisecond}";

    private void WriteOrPause()
    {
        try
        {
            Write();
        }
        catch (Exception e)
        {
            lock (gate)
            {
                waiting.Clear();
                pausedUntil = Environment.TickCount64 + PauseMilliseconds;
            }

            Log.Warning($"The log {prefix}* can't be written and pauses for a minute: {e.Message}");
        }
    }

    private void Write()
    {
        string path = $"{prefix}{session}__{nextFile++}.txt";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        opening(path);
        using var file = new StreamWriter(path) { AutoFlush = true, NewLine = "\n" };
        while (true)
        {
            // Read the flag before draining: no line is added after Close, so this drain then gets them all.
            bool last = closed.IsSet;
            while (waiting.Poll() is { } line)
                file.WriteLine(line);
            bool full = file.BaseStream.Length >= MaxFileBytes;
            if (last || full && TryEnd())
                return;
            if (!full)
                closed.Wait(IdleMilliseconds);
        }
    }

    // Exit under the lock, or a line added at this moment would be left without a writer.
    private bool TryEnd()
    {
        lock (gate)
        {
            if (waiting.Count > 0)
                return false;
            writer = null;
            return true;
        }
    }
}
