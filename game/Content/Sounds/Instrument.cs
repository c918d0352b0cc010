namespace Content.Sounds;

/// <summary>A timbre made of sine partials that decay exponentially.</summary>
/// <param name="Attack">The seconds in which a note rises.</param>
/// <param name="Release">The seconds in which a note dies away after its length.</param>
/// <param name="Partials">Frequency as a multiple of the note's, amplitude, and decay rate per second.</param>
public sealed record Instrument(float Attack, float Release, (float Ratio, float Gain, float Decay)[] Partials)
{
    public static Instrument Harp { get; } = new(0.004f, 0.8f, [(1, 1, 2), (2, 0.35f, 3.5f), (3, 0.12f, 6), (4, 0.04f, 9)]);

    public static Instrument Pad { get; } = new(0.7f, 0.8f, [(0.998f, 0.5f, 0.1f), (1.002f, 0.5f, 0.1f), (2, 0.15f, 0.2f)]);

    public static Instrument Flute { get; } = new(0.04f, 0.09f, [(1, 1, 0.4f), (2, 0.2f, 0.8f), (3, 0.08f, 1.2f)]);

    public static Instrument Horn { get; } = new(0.07f, 0.25f, [(1, 1, 0.3f), (2, 0.55f, 0.5f), (3, 0.3f, 0.8f), (4, 0.14f, 1.2f), (5, 0.05f, 1.8f)]);

    public static Instrument Chime { get; } = new(0.003f, 0.6f, [(1, 1, 1.8f), (2.76f, 0.22f, 4), (5.4f, 0.06f, 9)]);

    public static Instrument Drum { get; } = new(0.003f, 0.1f, [(1, 1, 9), (1.5f, 0.45f, 13), (1.99f, 0.3f, 18), (2.44f, 0.15f, 28)]);

    public static Instrument WoodBlock { get; } = new(0.002f, 0.05f, [(1, 1, 32), (2.57f, 0.35f, 60), (4.1f, 0.1f, 110)]);
}
