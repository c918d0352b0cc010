using System.Diagnostics;

namespace varn;

/// <summary>Spreads a long loop over frames: the coroutine yields whenever <see cref="IsUsedUp"/> returns true.</summary>
internal struct FrameBudget
{
    private static readonly long limit = Stopwatch.Frequency / 1000;

    private long start;

    /// <summary>True once a millisecond has passed since the first call in this frame.</summary>
    public bool IsUsedUp()
    {
        long now = Stopwatch.GetTimestamp();
        if (start == 0)
            start = now;
        if (now - start < limit)
            return false;
        start = 0;
        return true;
    }
}
