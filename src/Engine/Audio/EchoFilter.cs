using Engine.Scene;

namespace Engine.Audio;

/// <summary>Adds an echo to the emitters on the same object.</summary>
public sealed class EchoFilter : Component, ISoundFilter
{
    /// <summary>The time between repetitions, in ms.</summary>
    public float Delay { get; set; } = 500;

    /// <summary>The feedback: each repetition's gain relative to the previous one, from 0 to 1.</summary>
    public float DecayRatio { get; set; } = 0.5f;

    /// <summary>The gain of the unprocessed signal, from 0 to 1.</summary>
    public float DryMix { get; set; } = 1;

    /// <summary>The gain of the echo, from 0 to 1.</summary>
    public float WetMix { get; set; } = 1;

    SoundEffect ISoundFilter.MakeEffect() => new EchoEffect();

    EffectSettings ISoundFilter.Settings(float distance) => new() { Echo = new(Delay, DecayRatio, DryMix, WetMix) };
}
