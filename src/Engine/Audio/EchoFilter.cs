using Engine.Scene;

namespace Engine.Audio;

/// <summary>Repeats the emitters beside it.</summary>
public sealed class EchoFilter : Component, ISoundFilter
{
    /// <summary>The time between repetitions, in ms.</summary>
    public float Delay { get; set; }

    /// <summary>How much of each repetition the next one keeps, from 0 to 1.</summary>
    public float DecayRatio { get; set; }

    /// <summary>How much of the sound itself is heard, from 0 to 1.</summary>
    public float DryMix { get; set; } = 1;

    /// <summary>How much of the repetitions is heard, from 0 to 1.</summary>
    public float WetMix { get; set; }

    SoundEffect ISoundFilter.MakeEffect() => new EchoEffect();

    EffectSettings ISoundFilter.Settings(float distance) => new() { Echo = new(Delay, DecayRatio, DryMix, WetMix) };
}
