using Engine.Scene;

namespace Engine.Audio;

/// <summary>Adds a chorus of three delayed, modulated copies to the emitters on the same object.</summary>
public sealed class ChorusFilter : Component, ISoundFilter
{
    /// <summary>The gain of the unprocessed signal, from 0 to 1.</summary>
    public float DryMix { get; set; } = 1;

    /// <summary>The gain of the first copy, from 0 to 1.</summary>
    public float WetMix1 { get; set; }

    /// <summary>The gain of the second copy, from 0 to 1.</summary>
    public float WetMix2 { get; set; }

    /// <summary>The gain of the third copy, from 0 to 1.</summary>
    public float WetMix3 { get; set; }

    /// <summary>The base delay of the copies, in ms.</summary>
    public float Delay { get; set; }

    /// <summary>The modulation rate in Hz.</summary>
    public float Rate { get; set; }

    /// <summary>The modulation depth, from 0 to 1.</summary>
    public float Depth { get; set; }

    SoundEffect ISoundFilter.MakeEffect() => new ChorusEffect();

    EffectSettings ISoundFilter.Settings(float distance) => new() { Chorus = new(DryMix, WetMix1, WetMix2, WetMix3, Delay, Rate, Depth) };
}
