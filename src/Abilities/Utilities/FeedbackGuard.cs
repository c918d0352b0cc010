using System.Runtime.CompilerServices;

namespace GAS.Runtime;

/// <summary>
/// Counts nested calls, to stop effects, abilities and attributes that trigger each other without end, such as an overflow effect that overflows its own
/// stack. Without it the process would end with a stack overflow. Always dispose it.
/// </summary>
internal readonly ref struct FeedbackGuard : IDisposable
{
    private const int MaxDepth = 400;

    private static int depth;
    private static string? stopped;

    public FeedbackGuard(string name)
    {
        if (++depth > MaxDepth || !RuntimeHelpers.TryEnsureSufficientExecutionStack())
            stopped ??= name;
    }

    /// <summary>True until the outermost call has returned. Otherwise branching content would start over on each level.</summary>
    public static bool IsStopped => stopped != null;

    public void Dispose()
    {
        if (--depth > 0 || stopped == null)
            return;
        Log.Error($"\"{stopped}\" keeps triggering itself and was stopped. Check the effects, abilities, attributes and callbacks that it changes.");
        stopped = null;
    }
}
