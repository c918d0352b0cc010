using Engine.Scene;

namespace Engine.Audio;

/// <summary>Distorts the emitters on the same object by soft clipping.</summary>
public sealed class DistortionFilter : Component, ISoundFilter
{
    /// <summary>The amount of distortion, from 0 to 1.</summary>
    public float Level { get; set; }

    SoundEffect ISoundFilter.MakeEffect() => new DistortionEffect();

    EffectSettings ISoundFilter.Settings(float distance) => new() { Distortion = new(Level) };
}
