using NAudio.Dsp;

namespace Engine.Audio;

/// <summary>Lets low or high tones pass. Settings: the cutoff in Hz, the resonance.</summary>
internal sealed class PassEffect(bool isLow) : SoundEffect
{
    /// <summary>Cutoffs at which all tones pass.</summary>
    public const float Highest = 22000, Lowest = 10;

    private static readonly float flat = MathF.Sqrt(0.5f);

    private readonly BiQuadFilter left = Make(isLow), right = Make(isLow);
    private EffectSettings known;

    public override void Process(Span<float> block, in EffectSettings settings)
    {
        if (isLow ? settings.A >= Highest : settings.A <= Lowest)
            return;
        if (settings != known)
        {
            known = settings;
            Set(left);
            Set(right);
        }

        for (int i = 0; i < block.Length; i += 2)
            (block[i], block[i + 1]) = (left.Transform(block[i]), right.Transform(block[i + 1]));
    }

    private static BiQuadFilter Make(bool isLow) =>
        isLow ? BiQuadFilter.LowPassFilter(SoundRenderer.SampleRate, Highest, flat) : BiQuadFilter.HighPassFilter(SoundRenderer.SampleRate, Lowest, flat);

    private void Set(BiQuadFilter filter)
    {
        float cutoff = Math.Clamp(known.A, Lowest, Highest), quality = Math.Clamp(known.B, 0.1f, 10) * flat;
        if (isLow)
            filter.UpdateLowPassFilter(SoundRenderer.SampleRate, cutoff, quality);
        else
            filter.UpdateHighPassFilter(SoundRenderer.SampleRate, cutoff, quality);
    }
}
