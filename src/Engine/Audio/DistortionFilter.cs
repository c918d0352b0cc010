using Engine.Scene;

namespace Engine.Audio;

/// <summary>Overdrives the emitters beside it.</summary>
public sealed class DistortionFilter : Component, ISoundFilter
{
    /// <summary>How much, from 0 to 1.</summary>
    public float Level { get; set; }

    SoundEffect ISoundFilter.MakeEffect() => new DistortionEffect();

    EffectSettings ISoundFilter.Settings(float distance) => new() { Distortion = new(Level) };
}
