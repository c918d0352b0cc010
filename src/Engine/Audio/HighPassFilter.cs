using Engine.Scene;

namespace Engine.Audio;

/// <summary>Takes the low tones out of the emitters beside it.</summary>
public sealed class HighPassFilter : Component, ISoundFilter
{
    /// <summary>Where it ends, in Hz.</summary>
    public float Cutoff { get; set; } = 10;

    /// <summary>How much it lifts what is there.</summary>
    public float Resonance { get; set; } = 1;

    SoundEffect ISoundFilter.MakeEffect() => new PassFilterEffect(isLowPass: false);

    EffectSettings ISoundFilter.Settings(float distance) => new() { Pass = new(Cutoff, Resonance) };
}
