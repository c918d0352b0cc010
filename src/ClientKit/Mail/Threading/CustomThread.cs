namespace Plugins.ORVKStageMailSDK;

/// <summary>A pool of background threads over one FIFO queue. A resident pool runs its tasks over and over.</summary>
public sealed class CustomThread(int threadCount, bool bResident)
{
    public const string TAG = nameof(CustomThread);

    private const int PollMilliseconds = 50;
    private const int JoinMilliseconds = 1000;

    private readonly Queue<(WaitCallback Callback, object? State)> tasks = [];
    private readonly List<Thread> threads = [];

    // One per start, so that a restart can't revive a worker that outlived the join.
    private volatile ManualResetEventSlim ended = NewEndSignal();

    /// <summary>The pool's name in log lines.</summary>
    public string? ThreadTag { get; set; }

    /// <summary>Starts the workers unless they are running. Tasks queued before the first start run now.</summary>
    public void handleStart()
    {
        lock (threads)
        {
            if (threads.Count > 0)
                return;
            ManualResetEventSlim end = ended = NewEndSignal();
            for (int i = 0; i < threadCount; i++)
            {
                var thread = new Thread(() => Work(end)) { IsBackground = true, Name = ThreadTag };
                threads.Add(thread);
                thread.Start();
            }
        }
    }

    /// <summary>Queues a task from any thread; false once the pool has ended. A task that throws ends its worker.</summary>
    public bool QueueUserWorkItem(WaitCallback? callBack, object? state = null)
    {
        if (ended.IsSet)
            return false;
        if (callBack == null)
        {
            ORVKMailSDKLog.LogError(TAG + ":QueueUserWorkItem--the Param callBack is Invaild");
            return false;
        }

        lock (tasks)
        {
            // Checked again under the lock, or the task could slip in after handleEnd has emptied the queue.
            if (ended.IsSet)
                return false;
            tasks.Enqueue((callBack, state));
            return true;
        }
    }

    /// <summary>Stops the workers, waiting up to a second for each, and drops the queued tasks. The pool can be started again.</summary>
    public void handleEnd()
    {
        if (ended.IsSet)
            return;
        try
        {
            lock (threads)
            {
                ended.Set();
                foreach (Thread thread in threads.Where(thread => thread != Thread.CurrentThread))
                    thread.Join(JoinMilliseconds);
                threads.Clear();
            }

            lock (tasks)
                tasks.Clear();
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.LogError($"{TAG}:handleEnd, err:{e}");
        }
    }

    private static ManualResetEventSlim NewEndSignal() => new(initialState: false, spinCount: 0);

    private void Work(ManualResetEventSlim end)
    {
        try
        {
            while (!end.IsSet)
            {
                if (!RunNext(end))
                    end.Wait(PollMilliseconds);
            }
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.LogError($"{ThreadTag}:HandleTaskFunc--err:{e}");
        }

        ORVKMailSDKLog.Log(ThreadTag + "----------------------------------------------------------CustomThread:HandleTaskFunc-----exit");
    }

    /// <summary>Returns false when the worker should pause: the queue is empty, or holds only the resident task that just ran.</summary>
    private bool RunNext(ManualResetEventSlim end)
    {
        (WaitCallback Callback, object? State) task;
        lock (tasks)
        {
            if (end.IsSet || !tasks.TryDequeue(out task))
                return false;
        }

        task.Callback(task.State);
        if (!bResident)
            return true;
        lock (tasks)
        {
            if (!end.IsSet)
                tasks.Enqueue(task);
            return tasks.Count > 1;
        }
    }
}
