namespace Engine.Application;

/// <summary>Invokes multicast delegates one listener at a time, so that an exception is logged and the remaining listeners still run.</summary>
public static class Callbacks
{
    /// <summary>Invokes each listener and logs any exception. A null delegate is ignored.</summary>
    public static void Run(Action? listeners)
    {
        foreach (Action listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }

    /// <summary>Invokes each listener with <paramref name="value"/> and logs any exception. A null delegate is ignored.</summary>
    public static void Run<T>(Action<T>? listeners, T value)
    {
        foreach (Action<T> listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(value);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}
