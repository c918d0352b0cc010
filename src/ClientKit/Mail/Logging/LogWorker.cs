namespace Plugins.ORVKStageMailSDK;

/// <summary>A backlog of log entries and the background thread that processes it once a second.</summary>
internal abstract class LogWorker<TEntry>(string name)
{
    private const int MaxBacklog = 10_000;
    private const int IntervalMilliseconds = 1000;

    private readonly Queue<TEntry> backlog = [];
    private readonly Lock startAndStop = new();
    private (Thread Thread, ManualResetEventSlim Ending)? worker;
    private volatile bool isRunning;

    /// <summary>Whether entries are safe from being dropped while the thread runs. Otherwise only the newest 10,000 are kept.</summary>
    protected abstract bool IsLossless { get; }

    public void Add(TEntry entry)
    {
        lock (backlog)
        {
            backlog.Enqueue(entry);
            while (backlog.Count > MaxBacklog && !(IsLossless && isRunning))
                backlog.Dequeue();
        }
    }

    /// <summary>Waits for a last pass over the backlog, then drops what is left.</summary>
    public void Stop()
    {
        lock (startAndStop)
        {
            if (worker is var (thread, ending))
            {
                ending.Set();
                thread.Join();
            }

            worker = null;
        }

        Clear();
    }

    public void Clear()
    {
        lock (backlog)
            backlog.Clear();
    }

    /// <summary>Does nothing until <see cref="Stop"/> has followed an earlier start, even if that thread has failed.</summary>
    protected void Start(Action<TEntry[]> process)
    {
        lock (startAndStop)
        {
            if (worker != null)
                return;
            var ending = new ManualResetEventSlim(initialState: false, spinCount: 0);
            var thread = new Thread(() => Run(process, ending)) { IsBackground = true, Name = "Mail " + name };
            worker = (thread, ending);
            isRunning = true;
            thread.Start();
        }
    }

    protected abstract void ReportFailure(Exception e);

    private void Run(Action<TEntry[]> process, ManualResetEventSlim ending)
    {
        try
        {
            while (true)
            {
                // Read before taking the backlog, so that the last pass includes everything added before Stop.
                bool isLastPass = ending.IsSet;
                if (TakeAll() is { Length: > 0 } entries)
                    process(entries);
                if (isLastPass)
                    break;
                ending.Wait(IntervalMilliseconds);
            }
        }
        catch (Exception e)
        {
            ReportFailure(e);
        }

        isRunning = false;
        ORVKMailSDKLog.Log($"----------------------------------------------------------{name}-----exit");
    }

    private TEntry[] TakeAll()
    {
        lock (backlog)
        {
            TEntry[] entries = backlog.ToArray();
            backlog.Clear();
            return entries;
        }
    }
}
