namespace Engine.Audio;

/// <summary>Soft clipping.</summary>
internal sealed class DistortionEffect : SoundEffect
{
    protected override void Process(Span<float> block, in EffectSettings settings)
    {
        float level = Math.Clamp(settings.Distortion.Level, 0, 0.99f), bend = 2 * level / (1 - level);
        if (bend == 0)
            return;
        foreach (ref float sample in block)
            sample = (1 + bend) * sample / (1 + bend * Math.Abs(sample));
    }
}
