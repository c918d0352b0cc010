/*
 * Creates the instance under a lock on first use; later calls read the volatile field without
 * locking, until App.Ended clears it.
 */
using Engine.Application;

/// <summary>A plain singleton with thread-safe lazy creation.</summary>
public class SingletonBase<T> where T : class, new()
{
    private static readonly Lock creation = new();
    private static volatile T? current;

    static SingletonBase() => App.Ended += static () => current = null;

    public static T GetInstance()
    {
        if (current is { } present)
            return present;
        lock (creation)
            return current ??= new T();
    }
}
