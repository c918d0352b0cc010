namespace Engine.Application;

/// <summary>Invokes multicast delegates one listener at a time, so that an exception is logged and the remaining listeners still run.</summary>
public static class Callbacks
{
    /// <summary>Invokes each listener and logs any exception. A null delegate is ignored.</summary>
    public static void Run(Action? listeners) => Run(listeners, 0, static (listener, _) => listener());

    /// <summary>Invokes each listener with <paramref name="value"/> and logs any exception. A null delegate is ignored.</summary>
    public static void Run<T>(Action<T>? listeners, T value) => Run(listeners, value, static (listener, argument) => listener(argument));

    /// <summary>Passes each listener of any delegate type to <paramref name="invoke"/>, with <paramref name="state"/>, and logs any exception.</summary>
    public static void Run<TListener, TState>(TListener? listeners, TState state, Action<TListener, TState> invoke) where TListener : Delegate
    {
        foreach (TListener listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                invoke(listener, state);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}
