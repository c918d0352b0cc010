using System.Runtime.CompilerServices;

namespace GAS.Runtime;

/// <summary>
/// Stops effects, abilities and attributes that trigger each other without end, such as an overflow effect that overflows its own stack. Without it the
/// process would end with a stack overflow. Always dispose it. What one outermost call triggers is a chain.
/// </summary>
internal readonly ref struct FeedbackGuard : IDisposable
{
    private const int MaxDepth = 400;

    private static int depth, chains;
    private static string? stopped;

    /// <summary>For a call that only belongs to the chain, and can't be refused.</summary>
    public FeedbackGuard() : this(null) { }

    public FeedbackGuard(string? name)
    {
        if (++depth == 1)
            chains++;
        if (name != null && (depth > MaxDepth || !RuntimeHelpers.TryEnsureSufficientExecutionStack()))
            stopped ??= name;
    }

    /// <summary>The number of the running chain, or 0.</summary>
    public static int Chain => depth > 0 ? chains : 0;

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
