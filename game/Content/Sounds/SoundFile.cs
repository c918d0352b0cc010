namespace Content.Sounds;

/// <summary>Makes the small game's sounds, so that no recording has to lie in the tree.</summary>
public static class SoundFile
{
    private const int Rate = 44100;

    /// <summary>A bell: partials that fade the faster the higher they are.</summary>
    public static byte[] Bell() => Write(2.5f, static t =>
    {
        float sum = 0;
        foreach (var (partial, strength) in ((float, float)[])[(0.5f, 0.3f), (1, 0.5f), (1.2f, 0.25f), (2, 0.3f), (3.01f, 0.15f), (4.2f, 0.1f)])
            sum += strength * MathF.Sin(MathF.Tau * 440 * partial * t) * MathF.Exp(-t * (1 + partial));
        return sum * 0.6f;
    });

    /// <summary>A drum: a tone that falls.</summary>
    public static byte[] Drum() => Write(0.6f, static t => 0.9f * MathF.Sin(MathF.Tau * (55 * t + 9 * (1 - MathF.Exp(-28 * t)))) * MathF.Exp(-7 * t));

    /// <summary>A slow tune on a harp that can be played again and again.</summary>
    public static byte[] Harp()
    {
        const float beat = 0.32f;
        int[] notes = [0, 7, 12, 15, 19, 15, 12, 7, -4, 3, 8, 12, 15, 12, 8, 3, -7, 5, 9, 12, 17, 12, 9, 5, -5, 2, 7, 11, 14, 11, 7, 2];
        return Write(notes.Length * beat, t =>
        {
            float sum = 0;
            // Three notes still sound; the first ones ring out over the end.
            for (int back = 0; back < 4; back++)
            {
                int index = (int)(t / beat) - back;
                float age = t - index * beat, pitch = 220 * MathF.Pow(2, notes[(index + notes.Length) % notes.Length] / 12f);
                float attack = Math.Min(1, age * 200);
                sum += attack * MathF.Exp(-3.2f * age) * (MathF.Sin(MathF.Tau * pitch * age) + 0.4f * MathF.Sin(2 * MathF.Tau * pitch * age) * MathF.Exp(-4 * age));
            }

            return sum * 0.3f;
        });
    }

    /// <summary>Steel on steel: a thud under inharmonic partials.</summary>
    public static byte[] Clash() => Write(0.35f, static t =>
        0.4f * Tone(95, t) * MathF.Exp(-22 * t) + 0.14f * (Tone(1730, t) + Tone(2470, t) + Tone(3910, t)) * MathF.Exp(-17 * t));

    /// <summary>A spell: a falling, fluttering tone.</summary>
    public static byte[] Whoosh() => Write(0.35f, static t =>
        0.35f * MathF.Sin(MathF.Tau * (820 - 900 * t) * t + 3 * Tone(73, t)) * MathF.Sin(MathF.PI * t / 0.35f));

    /// <summary>A blessing: three rising notes.</summary>
    public static byte[] Chime() => Write(0.36f, static t => 0.3f * Tone(660 * MathF.Pow(1.26f, (int)(t / 0.12f)), t) * MathF.Sin(MathF.PI * (t / 0.12f % 1)));

    private static float Tone(float frequency, float t) => MathF.Sin(MathF.Tau * frequency * t);

    private static byte[] Write(float seconds, Func<float, float> sound)
    {
        int samples = (int)(seconds * Rate), size = samples * sizeof(short);
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write("RIFF"u8);
        writer.Write(36 + size);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(Rate);
        writer.Write(Rate * sizeof(short));
        writer.Write((short)sizeof(short));
        writer.Write((short)(8 * sizeof(short)));
        writer.Write("data"u8);
        writer.Write(size);
        for (int i = 0; i < samples; i++)
            writer.Write((short)(short.MaxValue * Math.Clamp(sound(i / (float)Rate), -1, 1)));
        return file.ToArray();
    }
}
