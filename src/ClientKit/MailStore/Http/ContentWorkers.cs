namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// The threads that download contents. They block on the network, and the .NET thread pool grows too slowly to run twenty such at once.
/// A thread is reused by the next fetch, and ends after a minute without work.
/// </summary>
internal static class ContentWorkers
{
    private static readonly TimeSpan idleTimeout = TimeSpan.FromMinutes(1);
    private static readonly Queue<Action> jobs = new();
    private static int idleCount;

    /// <summary>Starts the job at once, on an idle thread or a new one. The job must not throw.</summary>
    public static void Run(Action job)
    {
        lock (jobs)
        {
            if (idleCount > jobs.Count)
            {
                jobs.Enqueue(job);
                Monitor.Pulse(jobs);
                return;
            }
        }

        new Thread(() => Work(job)) { IsBackground = true, Name = "Mail content" }.Start();
    }

    private static void Work(Action firstJob)
    {
        for (Action? job = firstJob; job != null; job = NextJob())
            job();
    }

    private static Action? NextJob()
    {
        lock (jobs)
        {
            idleCount++;
            bool woken = true;
            while (jobs.Count == 0 && woken)
                woken = Monitor.Wait(jobs, idleTimeout);
            idleCount--;
            return jobs.TryDequeue(out Action? job) ? job : null;
        }
    }
}
