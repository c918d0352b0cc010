using Engine.Scene;

namespace Engine.Audio;

/// <summary>Makes several voices out of the emitters beside it.</summary>
public sealed class ChorusFilter : Component, ISoundFilter
{
    /// <summary>How much of the sound itself is heard, from 0 to 1.</summary>
    public float DryMix { get; set; } = 1;

    /// <summary>How much of the first voice is heard, from 0 to 1.</summary>
    public float WetMix1 { get; set; }

    /// <summary>How much of the second voice is heard, from 0 to 1.</summary>
    public float WetMix2 { get; set; }

    /// <summary>How much of the third voice is heard, from 0 to 1.</summary>
    public float WetMix3 { get; set; }

    /// <summary>How late the voices are, in ms.</summary>
    public float Delay { get; set; }

    /// <summary>How fast they waver, in Hz.</summary>
    public float Rate { get; set; }

    /// <summary>How far they waver, from 0 to 1.</summary>
    public float Depth { get; set; }

    SoundEffect ISoundFilter.MakeEffect() => new ChorusEffect();

    EffectSettings ISoundFilter.Settings(float distance) => new() { Chorus = new(DryMix, WetMix1, WetMix2, WetMix3, Delay, Rate, Depth) };
}
