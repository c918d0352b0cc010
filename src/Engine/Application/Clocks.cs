using System.Diagnostics;

namespace Engine.Application;

/// <summary>All clocks of a world. The machine's own time is one source of it, stepping by hand another.</summary>
internal sealed class Clocks
{
    // Answers before the first world, as a world's own do after its end.
    private static readonly Clocks machine = new();

    private readonly Stopwatch watch = Stopwatch.StartNew();
    private bool byHand;
    private double real;
    private DateTime utcNow;

    public static Clocks Latest => Module<Clocks>.Last ?? machine;

    public float Delta { get; private set; }
    public float UnscaledDelta { get; private set; }
    public double Now { get; private set; }
    public double UnscaledNow { get; private set; }
    public int Frame { get; private set; }
    public double Real => byHand ? Volatile.Read(ref real) : watch.Elapsed.TotalSeconds;
    public DateTime UtcNow => byHand ? utcNow : DateTime.UtcNow;

    public float Scale
    {
        get;
        set => field = value >= 0 && float.IsFinite(value) ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "The time scale is a number from 0 on.");
    } = 1;

    /// <summary>From now on time passes only by <see cref="Advance"/>.</summary>
    public void TakeByHand()
    {
        utcNow = DateTime.UtcNow;
        byHand = true;
        real = 0;
    }

    public void SetUtcNow(DateTime value) => utcNow = DateTime.SpecifyKind(value, DateTimeKind.Utc);

    /// <summary>Begins a frame that is so many seconds after the last one.</summary>
    public void Advance(double seconds)
    {
        if (byHand)
        {
            Volatile.Write(ref real, real + seconds);
            utcNow = utcNow.AddSeconds(seconds);
        }

        Frame++;
        UnscaledDelta = (float)seconds;
        Delta = UnscaledDelta * Scale;
        UnscaledNow += seconds;
        Now += seconds * Scale;
    }

    /// <summary>The world has ended: threads that go on see the machine's clocks.</summary>
    public void Release() => byHand = false;
}
