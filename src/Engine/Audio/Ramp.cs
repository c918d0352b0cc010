namespace Engine.Audio;

/// <summary>Four gains that move linearly to their target over 5 ms, to avoid clicks.</summary>
internal struct Ramp
{
    /// <summary>The length of a ramp in sample frames.</summary>
    public const int Frames = SoundRenderer.SampleRate / 200;

    private Vector4 target, step;
    private int left;

    /// <summary>The current gains.</summary>
    public Vector4 Current { get; private set; }

    /// <summary>Ramps towards new gains, or jumps to them when <paramref name="atOnce"/> is set.</summary>
    public void SetTarget(Vector4 gains, bool atOnce)
    {
        if (atOnce)
        {
            Current = gains;
            target = gains;
            left = 0;
        }
        else if (gains != target)
        {
            target = gains;
            left = Frames;
            step = (target - Current) / Frames;
        }
    }

    /// <summary>True once the target is reached.</summary>
    public readonly bool IsSettled => left == 0;

    /// <summary>True once all gains have settled at 0.</summary>
    public readonly bool IsSilent => left == 0 && Current == default;

    /// <summary>True once all gains have settled at 1.</summary>
    public readonly bool IsUnity => left == 0 && Current == Vector4.One;

    /// <summary>A ramp that starts at one value and moves to another.</summary>
    public static Ramp Between(Vector4 from, Vector4 to)
    {
        var ramp = new Ramp();
        ramp.SetTarget(from, atOnce: true);
        ramp.SetTarget(to, atOnce: false);
        return ramp;
    }

    /// <summary>Advances by one sample frame and returns its gains.</summary>
    public Vector4 Next()
    {
        if (left > 0)
            Current = --left == 0 ? target : Current + step;
        return Current;
    }
}
