using Engine.Application;
using Plugins.OrvkUtilSDK;

namespace ClientKit;

/// <summary>Lines on their way into numbered files. One thread of its own writes them; it ends with its file, and the next line starts another.</summary>
/// <param name="prefix">How the path of each file begins.</param>
/// <param name="opening">Called on the writing thread with the path of a file before it is made.</param>
internal sealed class LineFiles(string prefix, Action<string> opening)
{
    /// <summary>The size after which the next file begins.</summary>
    public const int FullLength = 52_428_800;

    private const int IdleMilliseconds = 1000;

    private readonly Lock gate = new();
    private readonly LinkedBlockingQueue<string> waiting = new();
    private readonly ManualResetEventSlim closed = new();
    private readonly string session = Stamp(Time.UtcNow.ToLocalTime());
    private Task? writer;
    private int nextFile;

    public void Add(string line)
    {
        lock (gate)
        {
            if (closed.IsSet)
                return;
            waiting.Offer(line);
            if (writer is null or { IsCompleted: true })
                writer = Task.Factory.StartNew(Write, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);
        }
    }

    /// <summary>Takes no more lines. Those that wait are written or dropped.</summary>
    public void Close(bool dropWaiting)
    {
        lock (gate)
        {
            closed.Set();
            if (dropWaiting)
                waiting.Clear();
        }
    }

    /// <summary>Closes, and returns when every line is in its file.</summary>
    public void Finish()
    {
        Close(dropWaiting: false);
        if (writer is { } last)
            Task.WaitAny(last);
    }

    private static string Stamp(DateTime now) =>
        $"{now.Year}_{now.Month}_{now.Day}_{now.Hour}_{now.Minute}_{now.Second}_{now.Millisecond}";

    // A failure ends the task and reaches nobody: a log that cannot write has no place to say so.
    private void Write()
    {
        string path = $"{prefix}{session}__{nextFile++}.txt";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        opening(path);
        using var file = new StreamWriter(path) { AutoFlush = true, NewLine = "\n" };
        while (true)
        {
            // Asked before the last look at the queue: no line comes after closing.
            bool last = closed.IsSet;
            while (waiting.Poll() is { } line)
                file.WriteLine(line);
            bool full = file.BaseStream.Length >= FullLength;
            if (last || full && TryEnd())
                return;
            if (!full)
                closed.Wait(IdleMilliseconds);
        }
    }

    // Under the gate: a line added meanwhile would wait for a writer that is gone.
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
