using Engine.Scene;

namespace Engine.Audio;

/// <summary>Removes low frequencies from the emitters on the same object.</summary>
public sealed class HighPassFilter : Component, ISoundFilter
{
    /// <summary>The cutoff frequency in Hz.</summary>
    public float Cutoff { get; set; } = 10;

    /// <summary>The resonance at the cutoff, from 0.1 to 10; 1 gives no peak.</summary>
    public float Resonance { get; set; } = 1;

    SoundEffect ISoundFilter.MakeEffect() => new PassFilterEffect(isLowPass: false);

    EffectSettings ISoundFilter.Settings(float distance) => new() { Pass = new(Cutoff, Resonance) };
}
