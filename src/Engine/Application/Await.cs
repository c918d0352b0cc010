namespace Engine.Application;

/// <summary>Waits for the frames of the game, to be awaited. They are looked at once a frame.</summary>
public static class Await
{
    /// <summary>Until the next frame.</summary>
    public static Task NextFrame() => Waits.Add(new Waits.Wait());

    /// <summary>So many seconds of game time.</summary>
    public static Task Seconds(float s, CancellationToken stop = default) =>
        Waits.Add(new Waits.Wait { Stop = stop, GameDue = Clocks.Latest.Now + s });

    /// <summary>So many seconds, whatever the time scale.</summary>
    public static Task RealSeconds(float s, CancellationToken stop = default) =>
        Waits.Add(new Waits.Wait { Stop = stop, RealDue = Clocks.Latest.UnscaledNow + s });

    /// <summary>Until a test, made once a frame on the main thread, holds.</summary>
    public static Task Until(Func<bool> test, CancellationToken stop = default)
    {
        ArgumentNullException.ThrowIfNull(test);
        return Waits.Add(new Waits.Wait { Stop = stop, Test = test });
    }

    /// <summary>Awaited: the code after it runs on the main thread.</summary>
    public static ThreadSwitch MainThread() => new(true);

    /// <summary>Awaited: the code after it runs on a thread of the pool.</summary>
    public static ThreadSwitch PoolThread() => new(false);

    /// <summary>Nobody awaits this task: a failure becomes a log entry.</summary>
    public static void Forget(this Task task)
    {
        ArgumentNullException.ThrowIfNull(task);
        if (task.IsCompletedSuccessfully || task.IsCanceled)
            return;
        task.ContinueWith(static ended => Log.Exception(ended.Exception!.GetBaseException()),
            CancellationToken.None, TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
    }
}
