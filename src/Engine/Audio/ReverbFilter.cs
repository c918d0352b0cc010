using Engine.Scene;

namespace Engine.Audio;

/// <summary>Adds reverberation to the emitters on the same object. Levels are in hundredths of a dB, times in seconds.</summary>
public sealed class ReverbFilter : Component, ISoundFilter
{
    private ReverbPreset preset;

    /// <summary>The level of the direct sound.</summary>
    public float DryLevel { get; set => Customize(ref field, value); }

    /// <summary>The level of the whole room effect; adds to <see cref="ReverbLevel"/>.</summary>
    public float Room { get; set => Customize(ref field, value); }

    /// <summary>The room level at high frequencies. Stored only: it has no effect on the sound.</summary>
    public float RoomHF { get; set; }

    /// <summary>The room level at low frequencies. Stored only: it has no effect on the sound.</summary>
    public float RoomLF { get; set; }

    /// <summary>The decay time, from 0.1 to 20 seconds.</summary>
    public float DecayTime { get; set => Customize(ref field, value); }

    /// <summary>The decay time of high frequencies relative to <see cref="DecayTime"/>, from 0 to 2.</summary>
    public float DecayHFRatio { get; set => Customize(ref field, value); }

    /// <summary>The level of the early reflections. Stored only: it has no effect on the sound.</summary>
    public float ReflectionsLevel { get; set; }

    /// <summary>The delay of the early reflections. Stored only: it has no effect on the sound.</summary>
    public float ReflectionsDelay { get; set; }

    /// <summary>The level of the late reverberation.</summary>
    public float ReverbLevel { get; set => Customize(ref field, value); }

    /// <summary>The pre-delay, up to 0.1 seconds.</summary>
    public float ReverbDelay { get; set => Customize(ref field, value); }

    /// <summary>The stereo width of the reverberation, in percent.</summary>
    public float Diffusion { get; set => Customize(ref field, value); }

    /// <summary>The modal density, in percent. Stored only: it has no effect on the sound.</summary>
    public float Density { get; set; }

    /// <summary>The reference for high frequencies, in Hz. Stored only: it has no effect on the sound.</summary>
    public float HFReference { get; set; }

    /// <summary>The reference for low frequencies, in Hz. Stored only: it has no effect on the sound.</summary>
    public float LFReference { get; set; }

    // Declared last: a clone copies members in order, and the values above would switch its preset to User.
    /// <summary>A room preset overwrites the values above. Changing a value that affects the sound switches to <see cref="ReverbPreset.User"/>.</summary>
    public ReverbPreset Preset
    {
        get => preset;
        set
        {
            if (value == ReverbPreset.Room)
                Load(level: -1200, decayTime: 0.4f, decayHFRatio: 1, delay: 0.005f, diffusion: 70);
            else if (value == ReverbPreset.Hall)
                Load(level: -900, decayTime: 2.2f, decayHFRatio: 1.2f, delay: 0.025f, diffusion: 100);
            else if (value == ReverbPreset.Cave)
                Load(level: -600, decayTime: 3.5f, decayHFRatio: 1.7f, delay: 0.03f, diffusion: 100);
            preset = value;
        }
    }

    SoundEffect ISoundFilter.MakeEffect() => new ReverbEffect();

    EffectSettings ISoundFilter.Settings(float distance) => new()
    {
        Reverb = preset == ReverbPreset.Off ? new() { Dry = 1 } : new(
            Dry: Gain(DryLevel),
            Wet: Gain(Room + ReverbLevel),
            DecaySeconds: DecayTime,
            Damping: 1 - DecayHFRatio / 2,
            PreDelayMs: ReverbDelay * 1000,
            Width: Diffusion / 100),
    };

    private static float Gain(float hundredths) => GroupNode.GainOf(hundredths / 100);

    private void Customize(ref float member, float value)
    {
        if (member != value)
            preset = ReverbPreset.User;
        member = value;
    }

    private void Load(float level, float decayTime, float decayHFRatio, float delay, float diffusion)
    {
        DryLevel = 0;
        Room = 0;
        ReverbLevel = level;
        DecayTime = decayTime;
        DecayHFRatio = decayHFRatio;
        ReverbDelay = delay;
        Diffusion = diffusion;
    }
}

/// <summary>Predefined settings for a <see cref="ReverbFilter"/>.</summary>
public enum ReverbPreset
{
    /// <summary>No reverberation.</summary>
    Off,
    /// <summary>A decay of 0.4 seconds.</summary>
    Room,
    /// <summary>A decay of 2.2 seconds.</summary>
    Hall,
    /// <summary>A decay of 3.5 seconds.</summary>
    Cave,
    /// <summary>The filter's own values.</summary>
    User,
}
