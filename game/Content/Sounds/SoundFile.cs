namespace Content.Sounds;

/// <summary>The WAV clips that the fight's ability cues play directly.</summary>
public static class SoundFile
{
    private const int Rate = 44100;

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
