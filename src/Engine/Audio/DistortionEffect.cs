namespace Engine.Audio;

/// <summary>Soft clipping.</summary>
internal sealed class DistortionEffect : SoundEffect
{
    private CrossFade<float> bend;

    protected override void Process(Span<float> block, in EffectSettings settings)
    {
        float level = Math.Clamp(settings.Distortion.Level, 0, 0.99f);
        bend.SetTarget(2 * level / (1 - level));
        for (int i = 0; i < block.Length; i += 2)
        {
            float now = float.Lerp(bend.To, bend.From, bend.Next());
            foreach (ref float sample in block.Slice(i, 2))
                sample = (1 + now) * sample / (1 + now * Math.Abs(sample));
        }
    }

    protected override void Reset() => bend = default;
}
