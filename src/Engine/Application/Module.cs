namespace Engine.Application;

/// <summary>Holds a module's state for the running <see cref="Hosting.World"/>, so that static facades such as <see cref="Time"/> can reach it.</summary>
internal static class Module<T> where T : class
{
    private static T? current;

    /// <summary>The module's state. Throws if no host is running and, in debug builds, off the main thread.</summary>
    public static T Current
    {
        get
        {
            MainQueue.AssertMainThread();
            return current ?? throw new InvalidOperationException("No host is running: create a HeadlessHost or run a WindowHost first.");
        }
    }

    /// <summary>The module's state, or null if no host is running. Safe to read from any thread.</summary>
    public static T? OrNull => current;

    /// <summary>The state of the current host or, if it ended with <see cref="EndReadable"/>, of the most recent one.</summary>
    public static T? Last { get; private set; }

    public static T Begin(T state) => Last = current = state;

    public static void End() => Last = current = null;

    /// <summary>For modules whose APIs stay readable after shutdown. Their state must not hold engine objects.</summary>
    public static void EndReadable() => current = null;
}
