using Engine.Application;

namespace Engine.Scene;

/// <summary>Yield instructions for coroutines. An instance can be cached and reused: its timer restarts at each yield.</summary>
public sealed class Wait
{
    private readonly double seconds;
    private readonly bool real, expected;
    private readonly Func<bool>? test;

    private Wait(double seconds, bool real)
    {
        this.seconds = seconds;
        this.real = real;
    }

    private Wait(Func<bool>? test, bool expected)
    {
        this.test = test;
        this.expected = expected;
    }

    /// <summary>Waits until the end of the frame, after rendering.</summary>
    public static Wait EndOfFrame { get; } = new(test: null, expected: true);

    /// <summary>Waits for <paramref name="s"/> seconds of scaled game time.</summary>
    public static Wait Seconds(float s) => new(s, real: false);

    /// <summary>Waits for <paramref name="s"/> seconds of unscaled time.</summary>
    public static Wait RealSeconds(float s) => new(s, real: true);

    /// <summary>Waits until the predicate returns true; it is polled once a frame.</summary>
    public static Wait Until(Func<bool> test)
    {
        ArgumentNullException.ThrowIfNull(test);
        return new(test, expected: true);
    }

    /// <summary>Waits while the predicate returns true; it is polled once a frame.</summary>
    public static Wait While(Func<bool> test)
    {
        ArgumentNullException.ThrowIfNull(test);
        return new(test, expected: false);
    }

    internal double DueFrom(Clocks clocks) => test != null ? 0 : seconds + (real ? clocks.UnscaledNow : clocks.Now);

    internal bool IsOver(Clocks clocks, double due) =>
        test != null ? test() == expected : !((real ? clocks.UnscaledNow : clocks.Now) < due);
}
