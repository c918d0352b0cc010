using Engine.Application;

namespace Package.Runtime.MiniRunTime.Base.Helper;

/// <summary>
/// Runs asynchronous tasks on the main thread, each to its end before the next starts; despite the name it owns no thread.
/// When idle it polls every 50 ms of game time. A resident queue runs its tasks over and over.
/// </summary>
public sealed class CustomThreadMini(bool bResident)
{
    public const string TAG = "CustomTaskManager";

    private const float PollSeconds = 0.05f;

    private readonly Queue<(Func<object?, Task> Function, object? State)> tasks = [];

    // Identifies the current start; null while stopped. A loop ends once this is no longer its own, so a restart can't revive it.
    private volatile object? currentStart;

    /// <summary>The queue's name in log lines.</summary>
    public string? ThreadTag { get; set; }

    /// <summary>Starts the loop unless it has been started. Call on the main thread; the returned task is already complete.</summary>
    public Task HandleStartAsync()
    {
        if (currentStart == null)
            Loop(currentStart = new object()).Forget();
        return Task.CompletedTask;
    }

    /// <summary>Queues a task from any thread; false while stopped. A task that throws ends the loop until the queue is ended and restarted.</summary>
    public bool QueueUserWorkItem(Func<object?, Task>? taskFunction, object? state = null)
    {
        lock (tasks)
        {
            if (currentStart == null)
                return false;
            if (taskFunction != null)
            {
                tasks.Enqueue((taskFunction, state));
                return true;
            }
        }

        Log.Error(TAG + ":QueueUserWorkItem--the Param taskFunction is Invalid");
        return false;
    }

    /// <summary>Drops the queued tasks. A running task goes on to its end.</summary>
    public void HandleEnd()
    {
        lock (tasks)
        {
            currentStart = null;
            tasks.Clear();
        }
    }

    private async Task Loop(object start)
    {
        try
        {
            while (currentStart == start)
            {
                if (TryTake(out (Func<object?, Task> Function, object? State) task))
                {
                    await task.Function(task.State);
                    if (!bResident || Requeue(task, start) > 1)
                        continue;
                }

                await Await.Seconds(PollSeconds);
            }
        }
        catch (Exception e)
        {
            Log.Error($"{ThreadTag}:HandleTaskFuncAsync--err:{e}");
        }

        Log.Info(ThreadTag + "----------------------------------------------------------CustomTaskManager:HandleTaskFuncAsync-----exit");
    }

    private bool TryTake(out (Func<object?, Task>, object?) task)
    {
        lock (tasks)
            return tasks.TryDequeue(out task);
    }

    /// <summary>Returns the length of the queue afterwards.</summary>
    private int Requeue((Func<object?, Task>, object?) task, object start)
    {
        lock (tasks)
        {
            if (currentStart == start)
                tasks.Enqueue(task);
            return tasks.Count;
        }
    }
}
