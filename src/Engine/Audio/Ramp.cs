namespace Engine.Audio;

/// <summary>Gains that move within 5 ms, so that no step is heard.</summary>
internal struct Ramp
{
    /// <summary>How many samples a move takes.</summary>
    public const int Frames = SoundRenderer.SampleRate / 200;

    private Vector4 target, step;
    private int left;

    /// <summary>The gains now.</summary>
    public Vector4 Now { get; private set; }

    /// <summary>Sets where it goes; at once when nothing is heard yet.</summary>
    public void Aim(Vector4 gains, bool atOnce)
    {
        if (atOnce)
        {
            (Now, target, left) = (gains, gains, 0);
        }
        else if (gains != target)
        {
            target = gains;
            left = Frames;
            step = (target - Now) / Frames;
        }
    }

    /// <summary>Whether it has reached its target.</summary>
    public readonly bool IsSettled => left == 0;

    /// <summary>Whether it stands still at nothing.</summary>
    public readonly bool IsSilent => left == 0 && Now == default;

    /// <summary>Whether it has settled at a gain of 1.</summary>
    public readonly bool IsUnity => left == 0 && Now == Vector4.One;

    /// <summary>A ramp that starts at one value and moves to another.</summary>
    public static Ramp Between(Vector4 from, Vector4 to)
    {
        var ramp = new Ramp();
        ramp.Aim(from, atOnce: true);
        ramp.Aim(to, atOnce: false);
        return ramp;
    }

    /// <summary>The gains of the next sample.</summary>
    public Vector4 Next()
    {
        if (left > 0)
            Now = --left == 0 ? target : Now + step;
        return Now;
    }
}
