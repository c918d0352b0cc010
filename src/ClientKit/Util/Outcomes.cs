using Engine.Application;

namespace ClientKit;

/// <summary>
/// Reports the outcomes of requests to game code. A request that is made inside such a callback is answered in the next frame at the earliest,
/// so that a retry can't nest. Main thread only.
/// </summary>
internal static class Outcomes
{
    private static int running;

    /// <summary>True while game code handles an outcome.</summary>
    public static bool IsReporting => running > 0;

    /// <summary>Await this before reporting an outcome that is already known. Completes immediately unless game code is handling another one.</summary>
    public static Task BeforeReport() => IsReporting ? Await.NextFrame() : Task.CompletedTask;

    public static void Report<T>(Action<T>? callbacks, T outcome) => Report(ref callbacks, outcome, static (callback, value) => callback(value));

    /// <summary>Like <c>Report</c>, but exceptions of the game code reach the caller.</summary>
    public static void ReportUnguarded<TState>(TState state, Action<TState> report)
    {
        running++;
        try
        {
            report(state);
        }
        finally
        {
            running--;
        }
    }

    /// <summary>Like <see cref="Callbacks.Run{TCallback, TState}(ref TCallback, TState, Action{TCallback, TState})"/>.</summary>
    public static void Report<TCallback, TState>(ref TCallback? callbacks, TState state, Action<TCallback, TState> invoke) where TCallback : Delegate
    {
        running++;
        try
        {
            Callbacks.Run(ref callbacks, state, invoke);
        }
        finally
        {
            running--;
        }
    }
}
