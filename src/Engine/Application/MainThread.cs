namespace Engine.Application;

/// <summary>The thread on which the scene, the client and the game run.</summary>
public static class MainThread
{
    /// <summary>Whether the calling thread is the main thread.</summary>
    public static bool IsCurrent => MainQueue.IsMainThread;

    /// <summary>The synchronization context that resumes awaits on the main thread.</summary>
    public static SynchronizationContext Context => Module<MainQueue>.Last?.Context ?? MainQueue.NullContext;

    /// <summary>Queues work to run on the main thread in the next frame, in posting order. Safe to call from any thread.</summary>
    /// <remarks>An exception from the work is logged. The work is dropped if no host is running.</remarks>
    public static void Post(Action work)
    {
        ArgumentNullException.ThrowIfNull(work);
        Module<MainQueue>.OrNull?.Post(static state => ((Action)state!)(), work);
    }
}
