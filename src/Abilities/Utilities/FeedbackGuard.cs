using System.Runtime.CompilerServices;

namespace GAS.General;

/// <summary>
/// Stops an effect or ability that keeps setting itself off, such as an overflow effect that overflows its own stack. Without it the process would end
/// with a stack overflow.
/// </summary>
internal sealed class FeedbackGuard
{
    private const int MaxDepth = 500;

    // A cascade is everything that one outermost call sets off.
    private static int runningCalls, cascade;

    private int depth, stoppedCascade;

    /// <summary>Returns false, and logs an error the first time, once the call is nested in too many of its own kind. Otherwise call <see cref="Leave"/>.</summary>
    public bool TryEnter(string kind, string name)
    {
        if (runningCalls == 0)
            cascade++;
        if (stoppedCascade == cascade)
            return false;
        if (depth == MaxDepth || !RuntimeHelpers.TryEnsureSufficientExecutionStack())
        {
            // Branching content would otherwise try again on each level on the way back.
            stoppedCascade = cascade;
            Log.Error($"The {kind} \"{name}\" keeps setting itself off and was stopped. Check the effects, abilities and callbacks that it triggers.");
            return false;
        }

        runningCalls++;
        depth++;
        return true;
    }

    public void Leave()
    {
        runningCalls--;
        depth--;
    }
}
