/*
 * Invokes multicast delegates one target at a time, giving each its own try block, so a target
 * that throws can't stop those after it. A null delegate enumerates as empty, so callers needn't
 * check for subscribers.
 */
using Engine.Application;

namespace ClientKit;

/// <summary>Calls the game's callbacks: an error in one is logged and the next one runs.</summary>
internal static class Callbacks
{
    public static void Run(Action? callbacks)
    {
        foreach (Action callback in Delegate.EnumerateInvocationList(callbacks))
        {
            try
            {
                callback();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }

    public static void Run<T>(Action<T>? callbacks, T value)
    {
        foreach (Action<T> callback in Delegate.EnumerateInvocationList(callbacks))
        {
            try
            {
                callback(value);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}
