using System.Diagnostics;

namespace Engine.Application;

/// <summary>The main thread's work queue. Work posted while the queue is being drained runs in the next frame.</summary>
internal sealed class MainQueue
{
    /// <summary>Fallback context until the first host starts; it drops posted work.</summary>
    public static readonly SynchronizationContext NullContext = new MainContext(null);

    private static Thread? mainThread;

    private readonly Lock gate = new();
    private List<(SendOrPostCallback Work, object? State)> waiting = [], running = [];
    private bool closed;

    public MainQueue()
    {
        Context = new MainContext(this);
        mainThread = Thread.CurrentThread;
    }

    public static bool IsMainThread => Thread.CurrentThread == mainThread;

    public SynchronizationContext Context { get; }

    [Conditional("DEBUG")]
    public static void AssertMainThread()
    {
        if (mainThread != null && !IsMainThread)
            throw new InvalidOperationException("This must be called on the main thread: use MainThread.Post.");
    }

    public void Post(SendOrPostCallback work, object? state)
    {
        lock (gate)
            if (!closed)
                waiting.Add((work, state));
    }

    public void Run()
    {
        lock (gate)
            (waiting, running) = (running, waiting);
        for (int i = 0; i < running.Count; i++)
        {
            try
            {
                running[i].Work(running[i].State);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }

        running.Clear();
    }

    public void Close()
    {
        lock (gate)
        {
            closed = true;
            waiting.Clear();
        }

        mainThread = null;
    }

    private sealed class MainContext(MainQueue? queue) : SynchronizationContext
    {
        public override void Post(SendOrPostCallback work, object? state) => queue?.Post(work, state);

        public override void Send(SendOrPostCallback work, object? state)
        {
            if (!IsMainThread)
                throw new InvalidOperationException("Other threads must not block on the main thread: use Post instead of Send.");
            work(state);
        }

        public override SynchronizationContext CreateCopy() => this;
    }
}
