/*
 * Runs a callback until it returns Break, the predicate turns false or the cap is reached; Loop is
 * While with a predicate that always holds.
 */
namespace Tovin.Extension;

/// <summary>Loops that give up after <see cref="MaxIterationTimes"/> runs.</summary>
public static class LoopExtension
{
    public const int MaxIterationTimes = 10000;

    public enum Statement
    {
        Continue,
        Break,
    }

    public static void Loop(Func<Statement>? method, bool showErrorWhenInfiniteLoopOccurs = true) =>
        While(static () => true, method, showErrorWhenInfiniteLoopOccurs);

    public static void While(Func<bool> predicate, Func<Statement>? method, bool showErrorWhenInfiniteLoopOccurs = true)
    {
        if (method == null)
        {
            Log.Error("Method is null!");
            return;
        }

        // The predicate is tested before each run, so the method may never run; after run 10000 it
        // is not tested again.
        for (int run = 1; run <= MaxIterationTimes && predicate(); run++)
        {
            if (run == MaxIterationTimes && showErrorWhenInfiniteLoopOccurs)
                Log.Error("There is an infinite loop!");
            if (method() == Statement.Break)
                return;
        }
    }
}
