namespace Engine.Application;

/// <summary>Calls listeners one by one: an error in one is logged and the next one runs.</summary>
public static class Callbacks
{
    /// <summary>Calls listeners without an argument.</summary>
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

    /// <summary>Calls listeners with the same value.</summary>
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
