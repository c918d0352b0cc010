namespace Engine.Application;

/// <summary>Awaitable waits, polled once a frame. They complete on the main thread, in the next frame at the earliest.</summary>
public static class Await
{
    /// <summary>Completes in the next frame.</summary>
    public static Task NextFrame() => Waits.Add(new Waits.Wait());

    /// <summary>Completes after <paramref name="s"/> seconds of scaled game time.</summary>
    public static Task Seconds(float s, CancellationToken stop = default) =>
        Waits.Add(new Waits.Wait { Stop = stop, GameDue = Clocks.Latest.Now + s });

    /// <summary>Completes after <paramref name="s"/> seconds of unscaled time.</summary>
    public static Task RealSeconds(float s, CancellationToken stop = default) =>
        Waits.Add(new Waits.Wait { Stop = stop, RealDue = Clocks.Latest.UnscaledNow + s });

    /// <summary>Completes once the predicate returns true; it is polled every frame on the main thread. If it throws, the task faults.</summary>
    public static Task Until(Func<bool> test, CancellationToken stop = default)
    {
        ArgumentNullException.ThrowIfNull(test);
        return Waits.Add(new Waits.Wait { Stop = stop, Test = test });
    }

    /// <summary>Await this to continue on the main thread.</summary>
    public static ThreadSwitch MainThread() => new(toMain: true);

    /// <summary>Await this to continue on a thread-pool thread.</summary>
    public static ThreadSwitch PoolThread() => new(toMain: false);

    /// <summary>Fire and forget: logs the exception if the task faults.</summary>
    public static void Forget(this Task task)
    {
        ArgumentNullException.ThrowIfNull(task);
        if (task.IsCompletedSuccessfully || task.IsCanceled)
            return;
        task.ContinueWith(static ended => Log.Exception(ended.Exception!.GetBaseException()),
            CancellationToken.None, TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
    }
}
