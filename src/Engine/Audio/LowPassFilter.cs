using Engine.Scene;

namespace Engine.Audio;

/// <summary>Removes high frequencies from the emitters on the same object.</summary>
public sealed class LowPassFilter : Component, ISoundFilter
{
    /// <summary>The cutoff frequency in Hz. Setting it removes <see cref="CutoffCurve"/>.</summary>
    public float Cutoff
    {
        get;
        set
        {
            field = value;
            CutoffCurve = null;
        }
    } = 22000;

    /// <summary>The resonance at the cutoff, from 0.1 to 10; 1 gives no peak.</summary>
    public float Resonance { get; set; } = 1;

    /// <summary>The cutoff over normalized distance, where a value of 1 is 22000 Hz. Null uses <see cref="Cutoff"/>.</summary>
    public Curve? CutoffCurve { get; set; }

    SoundEffect ISoundFilter.MakeEffect() => new PassFilterEffect(isLowPass: true);

    EffectSettings ISoundFilter.Settings(float distance) =>
        new() { Pass = new(CutoffCurve == null ? Cutoff : CutoffCurve.At(distance) * PassFilterEffect.MaxCutoff, Resonance) };
}
