namespace Engine.Application;

/// <summary>The thread on which the scene, the client and the game run.</summary>
public static class MainThread
{
    /// <summary>Whether the caller is on it.</summary>
    public static bool IsCurrent => MainQueue.IsMainThread;

    /// <summary>The context through which awaited work comes back to it.</summary>
    public static SynchronizationContext Context => Module<MainQueue>.Last?.Context ?? MainQueue.Nowhere;

    /// <summary>Runs work on it in the next frame, in the order of posting.</summary>
    public static void Post(Action work)
    {
        ArgumentNullException.ThrowIfNull(work);
        Module<MainQueue>.OrNull?.Post(static state => ((Action)state!)(), work);
    }
}
