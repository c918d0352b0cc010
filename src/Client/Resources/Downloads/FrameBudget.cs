using System.Diagnostics;

namespace varn;

/// <summary>Spreads a long loop over frames: the coroutine yields whenever <see cref="IsUsedUp"/> returns true.</summary>
internal struct FrameBudget
{
    private long start;

    /// <summary>In units of <see cref="Stopwatch.Frequency"/>. Tests set 0, so that each step takes a frame.</summary>
    public static long Limit { get; set; } = Stopwatch.Frequency / 2000;

    /// <summary>True once the limit of half a millisecond has passed since the first call in this frame.</summary>
    public bool IsUsedUp()
    {
        long now = Stopwatch.GetTimestamp();
        if (start == 0)
            start = now;
        if (now - start < Limit)
            return false;
        start = 0;
        return true;
    }
}
