namespace Engine.Application;

/// <summary>
/// Invokes the callbacks of a delegate one at a time, so that an exception is logged and the others still run. Pass a field or event by reference:
/// then callbacks that an earlier one has removed are skipped, and those that it has added wait for the next call.
/// </summary>
public static class Callbacks
{
    /// <summary>Invokes each callback and logs any exception. A null delegate is ignored.</summary>
    public static void Run(Action? callbacks) => Run(ref callbacks);

    /// <summary>Invokes each callback with <paramref name="value"/> and logs any exception. A null delegate is ignored.</summary>
    public static void Run<T>(Action<T>? callbacks, T value) => Run(ref callbacks, value);

    /// <summary>Passes each callback of any delegate type to <paramref name="invoke"/>, with <paramref name="state"/>, and logs any exception.</summary>
    public static void Run<TCallback, TState>(TCallback? callbacks, TState state, Action<TCallback, TState> invoke) where TCallback : Delegate =>
        Run(ref callbacks, state, invoke);

    /// <summary>Invokes each callback of a field or event and logs any exception.</summary>
    public static void Run(ref Action? callbacks) => Run(ref callbacks, 0, static (callback, _) => callback());

    /// <summary>Invokes each callback of a field or event with <paramref name="value"/> and logs any exception.</summary>
    public static void Run<T>(ref Action<T>? callbacks, T value) => Run(ref callbacks, value, static (callback, argument) => callback(argument));

    /// <summary>Passes each callback of a field or event to <paramref name="invoke"/>, with <paramref name="state"/>, and logs any exception.</summary>
    public static void Run<TCallback, TState>(ref TCallback? callbacks, TState state, Action<TCallback, TState> invoke) where TCallback : Delegate =>
        Run(ref callbacks, callbacks, state, invoke);

    /// <summary>Sets the field to null before invoking its callbacks, so that they can register again. Logs any exception.</summary>
    public static void RunOnce(ref Action? callbacks) => Run(Take(ref callbacks));

    /// <inheritdoc cref="RunOnce(ref Action?)"/>
    public static void RunOnce<T>(ref Action<T>? callbacks, T value) => Run(Take(ref callbacks), value);

    /// <inheritdoc cref="RunOnce(ref Action?)"/>
    public static void RunOnce<TCallback, TState>(ref TCallback? callbacks, TState state, Action<TCallback, TState> invoke)
        where TCallback : Delegate => Run(Take(ref callbacks), state, invoke);

    /// <summary>Sets the field to null and returns what it held, for callbacks that are invoked later or under a condition.</summary>
    public static TCallback? Take<TCallback>(ref TCallback? callbacks) where TCallback : Delegate
    {
        TCallback? taken = callbacks;
        callbacks = null;
        return taken;
    }

    /// <summary>Invokes the callbacks that the field held when the round began, less those removed since, and logs any exception.</summary>
    internal static void Run<TCallback, TState>(ref TCallback? callbacks, TCallback? round, TState state, Action<TCallback, TState> invoke)
        where TCallback : Delegate
    {
        foreach (TCallback callback in Delegate.EnumerateInvocationList(round))
        {
            try
            {
                if (ReferenceEquals(callbacks, round) || callbacks?.GetInvocationList().Contains(callback) == true)
                    invoke(callback, state);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}
