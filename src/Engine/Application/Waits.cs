namespace Engine.Application;

/// <summary>The pending tasks of <see cref="Await"/>, polled once a frame.</summary>
internal sealed class Waits
{
    private readonly Lock gate = new();
    private List<Wait> waiting = [], polling = [];

    public static Task Add(Wait wait)
    {
        // If no host is running, the task never completes.
        if (Module<Waits>.OrNull is { } waits)
        {
            wait.Frame = Clocks.Latest.Frame;
            lock (waits.gate)
                waits.waiting.Add(wait);
        }

        return wait.Task;
    }

    public void Run(Clocks clocks)
    {
        lock (gate)
            (waiting, polling) = (polling, waiting);

        int kept = 0;
        for (int i = 0; i < polling.Count; i++)
        {
            Wait wait = polling[i];
            if (!wait.TryComplete(clocks))
                polling[kept++] = wait;
        }

        polling.RemoveRange(kept, polling.Count - kept);
        // Waits added during this pass go after the ones that are still pending.
        lock (gate)
        {
            polling.AddRange(waiting);
            waiting.Clear();
            (waiting, polling) = (polling, waiting);
        }
    }

    // RunContinuationsAsynchronously is left off so that the awaiting code resumes within the frame that completes the wait.
    internal sealed class Wait : TaskCompletionSource
    {
        public CancellationToken Stop;
        public double GameDue, RealDue;
        public int Frame;
        public Func<bool>? Test;

        public bool TryComplete(Clocks clocks)
        {
            if (Frame == clocks.Frame)
                return false;
            try
            {
                if (Stop.IsCancellationRequested)
                    return TrySetCanceled(Stop);
                if (clocks.Now < GameDue || clocks.UnscaledNow < RealDue || Test?.Invoke() == false)
                    return false;
            }
            catch (Exception e)
            {
                return TrySetException(e);
            }

            return TrySetResult();
        }
    }
}
