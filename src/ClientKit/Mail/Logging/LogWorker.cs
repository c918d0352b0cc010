namespace Plugins.ORVKStageMailSDK;

/// <summary>A backlog of log entries and the background thread that processes it, usually once a second.</summary>
internal abstract class LogWorker<TEntry>(string name)
{
    private const int MaxBacklog = 10_000;
    private const long MaxBacklogCharacters = 8 << 20, MaxCharactersWhileWriting = 64 << 20;
    protected const int UsualInterval = 1000;

    private readonly Queue<TEntry> backlog = [];
    private readonly Lock startAndStop = new();
    private (Thread Thread, ManualResetEventSlim Ending)? worker;
    private long backlogCharacters;
    private volatile bool isRunning, hasFailed;

    /// <summary>
    /// Whether entries are safe from being dropped while the thread runs, up to 64 million characters. Otherwise only the newest are kept:
    /// 10,000 entries and 8 million characters.
    /// </summary>
    protected abstract bool IsLossless { get; }

    /// <summary>The milliseconds until the next pass. Set it from the pass.</summary>
    protected int Interval { get; set; } = UsualInterval;

    /// <summary>Adds an entry to the backlog. After a failure of the thread entries are dropped until <see cref="Stop"/>.</summary>
    public void Add(TEntry entry)
    {
        lock (backlog)
        {
            if (hasFailed)
                return;
            backlog.Enqueue(entry);
            backlogCharacters += LengthOf(entry);
            bool isSafe = IsLossless && isRunning;
            while (backlogCharacters > (isSafe ? MaxCharactersWhileWriting : MaxBacklogCharacters) || backlog.Count > MaxBacklog && !isSafe)
                backlogCharacters -= LengthOf(backlog.Dequeue());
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
        hasFailed = false;
    }

    public void Clear()
    {
        lock (backlog)
        {
            backlog.Clear();
            backlogCharacters = 0;
        }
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

    protected abstract int LengthOf(TEntry entry);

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
                ending.Wait(Interval);
            }
        }
        catch (Exception e)
        {
            hasFailed = true;
            Clear();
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
            backlogCharacters = 0;
            return entries;
        }
    }
}
