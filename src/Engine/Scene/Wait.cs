using Engine.Application;

namespace Engine.Scene;

/// <summary>What a routine yields to wait longer than a frame. One that is kept counts anew from each yield.</summary>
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

    /// <summary>To the end of this frame, after everything is drawn.</summary>
    public static Wait EndOfFrame { get; } = new(null, true);

    /// <summary>Game seconds.</summary>
    public static Wait Seconds(float s) => new(s, real: false);

    /// <summary>Seconds, whatever the time scale.</summary>
    public static Wait RealSeconds(float s) => new(s, real: true);

    /// <summary>Until a test holds; it is made once a frame.</summary>
    public static Wait Until(Func<bool> test)
    {
        ArgumentNullException.ThrowIfNull(test);
        return new(test, expected: true);
    }

    /// <summary>As long as a test holds.</summary>
    public static Wait While(Func<bool> test)
    {
        ArgumentNullException.ThrowIfNull(test);
        return new(test, expected: false);
    }

    internal double DueFrom(Clocks clocks) => test != null ? 0 : seconds + (real ? clocks.UnscaledNow : clocks.Now);

    internal bool IsOver(Clocks clocks, double due) =>
        test != null ? test() == expected : (real ? clocks.UnscaledNow : clocks.Now) >= due;
}
