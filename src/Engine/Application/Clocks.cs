using System.Diagnostics;

namespace Engine.Application;

/// <summary>The state behind <see cref="Time"/>. Real time comes from the system clock or, in a headless host, from manual stepping.</summary>
internal sealed class Clocks
{
    // The longest step of game time. Windows stops the loop while the player drags the window, and its clock also counts the time that the computer slept.
    private const double LongestStep = 1 / 3.0;

    // Fallback until the first host starts, so that Time can always be read.
    private static readonly Clocks fallback = new();

    private readonly Stopwatch watch = Stopwatch.StartNew();
    private bool isManual;
    private double real;
    private DateTime utcNow;

    public static Clocks Latest => Module<Clocks>.Last ?? fallback;

    public float Delta { get; private set; }
    public float UnscaledDelta { get; private set; }
    public double Now { get; private set; }
    public double UnscaledNow { get; private set; }
    public int Frame { get; private set; }
    public double Real => isManual ? Volatile.Read(ref real) : watch.Elapsed.TotalSeconds;
    public DateTime UtcNow => isManual ? utcNow : DateTime.UtcNow;

    public float Scale
    {
        get;
        set => field = value >= 0 && float.IsFinite(value)
            ? value
            : throw new ArgumentOutOfRangeException(nameof(value), value, "The time scale must be finite and not negative.");
    } = 1;

    /// <summary>Detaches real time and the wall clock from the system: from now on only <see cref="Advance"/> moves them.</summary>
    public void UseManualTime()
    {
        utcNow = DateTime.UtcNow;
        isManual = true;
        real = 0;
    }

    public void SetUtcNow(DateTime value) => utcNow = DateTime.SpecifyKind(value, DateTimeKind.Utc);

    /// <summary>Starts a new frame, <paramref name="seconds"/> after the previous one.</summary>
    public void Advance(double seconds)
    {
        if (isManual)
        {
            Volatile.Write(ref real, real + seconds);
            utcNow = utcNow.AddSeconds(seconds);
        }

        Frame++;
        UnscaledDelta = (float)seconds;
        UnscaledNow += seconds;
        double step = (isManual ? seconds : Math.Min(seconds, LongestStep)) * Scale;
        Delta = (float)step;
        Now += step;
    }

    /// <summary>Switches back to the system clock at shutdown, so that time still passes for threads that outlive the host.</summary>
    public void Release() => isManual = false;
}
