namespace Engine.Application;

/// <summary>Where a static front finds the state of its module in the living world.</summary>
internal static class Module<T> where T : class
{
    private static T? current;

    /// <summary>The state, on the main thread of a living world.</summary>
    public static T Current
    {
        get
        {
            MainQueue.DemandMainThread();
            return current ?? throw new InvalidOperationException("There is no world: make a HeadlessHost, or run a WindowHost, first.");
        }
    }

    /// <summary>The state from any thread, null without a world.</summary>
    public static T? OrNull => current;

    /// <summary>The state of the living world, else of the last one: for what answers on after its world.</summary>
    public static T? Last { get; private set; }

    public static T Begin(T state) => Last = current = state;

    public static void End() => current = null;
}
