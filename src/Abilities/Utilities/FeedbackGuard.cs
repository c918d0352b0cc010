using System.Runtime.CompilerServices;

namespace GAS.Runtime;

/// <summary>
/// Stops an effect or ability that keeps triggering itself, such as an overflow effect that overflows its own stack. Without it the process would end
/// with a stack overflow.
/// </summary>
internal sealed class FeedbackGuard
{
    private const int MaxDepth = 200;

    // What the repetitions in progress have applied.
    private static readonly List<GameplayEffectSpec> repeated = [];

    // A cascade is everything that one outermost call triggers.
    private static int runningCalls, runningRepetitions, cascade, lastStoppedCascade;

    private int depth, stoppedCascade;
    private string? report;

    /// <summary>Returns false once the call is nested in too many of its own kind, which is logged. Otherwise call <see cref="Leave"/>.</summary>
    public bool TryEnter(string kind, string name)
    {
        if (runningCalls == 0)
            cascade++;
        // Otherwise branching content would start over on each level while the calls return.
        if (stoppedCascade == cascade)
            return false;
        if (depth == MaxDepth || runningCalls > 0 && !RuntimeHelpers.TryEnsureSufficientExecutionStack())
        {
            stoppedCascade = lastStoppedCascade = cascade;
            report = $"The {kind} \"{name}\" keeps triggering itself and was stopped. Check the effects, abilities and callbacks that it triggers.";
            Report();
            return false;
        }

        runningCalls++;
        runningRepetitions += depth > 0 ? 1 : 0;
        depth++;
        return true;
    }

    public void Leave()
    {
        depth--;
        runningRepetitions -= depth > 0 ? 1 : 0;
        Report();
        // Still part of the cascade, so that callbacks of the removal can't start it again.
        if (runningCalls == 1 && repeated.Count > 0)
            RemoveRepeated();
        runningCalls--;
    }

    /// <summary>Remembers a lasting effect that was applied, so that it can be removed if it turns out to be part of an endless series.</summary>
    public static void Applied(GameplayEffectSpec spec)
    {
        if (runningRepetitions > 0)
            repeated.Add(spec);
    }

    private static void RemoveRepeated()
    {
        GameplayEffectSpec[] ended = lastStoppedCascade == cascade ? [.. repeated] : [];
        repeated.Clear();
        foreach (GameplayEffectSpec spec in ended)
            Callbacks.Run(static spec => spec.RemoveSelf(), spec);
    }

    // Waits for the outermost call: a stack trace of the innermost one would take a second and show nothing but repetitions.
    private void Report()
    {
        if (depth > 0 || report == null)
            return;
        Log.Error(report);
        report = null;
    }
}
