using Engine.Scene;

namespace Engine.Audio;

/// <summary>Takes the high tones out of the emitters beside it.</summary>
public sealed class LowPassFilter : Component, ISoundFilter
{
    /// <summary>Where it begins, in Hz. Setting it ends the curve.</summary>
    public float Cutoff
    {
        get;
        set
        {
            field = value;
            CutoffCurve = null;
        }
    } = 22000;

    /// <summary>How much it lifts what is there.</summary>
    public float Resonance { get; set; } = 1;

    /// <summary>The cutoff by distance, 1 for 22000 Hz; null for the plain value.</summary>
    public Curve? CutoffCurve { get; set; }

    SoundEffect ISoundFilter.MakeEffect() => new PassFilterEffect(isLowPass: true);

    EffectSettings ISoundFilter.Settings(float distance) =>
        new() { Pass = new(CutoffCurve == null ? Cutoff : CutoffCurve.At(distance) * PassFilterEffect.MaxCutoff, Resonance) };
}
