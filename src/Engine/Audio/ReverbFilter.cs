using Engine.Scene;

namespace Engine.Audio;

/// <summary>Puts the emitters beside it into a room. Levels are in hundredths of a dB, times in seconds.</summary>
public sealed class ReverbFilter : Component, ISoundFilter
{
    /// <summary>A ready-made room, or one of own values.</summary>
    public ReverbPreset Preset { get; set; }

    /// <summary>The level of the sound itself.</summary>
    public float DryLevel { get; set; }

    /// <summary>The level of the room.</summary>
    public float Room { get; set; }

    /// <summary>Its level for high tones.</summary>
    public float RoomHF { get; set; }

    /// <summary>Its level for low tones.</summary>
    public float RoomLF { get; set; }

    /// <summary>How long it rings.</summary>
    public float DecayTime { get; set; }

    /// <summary>How long high tones ring, as a share of that.</summary>
    public float DecayHFRatio { get; set; }

    /// <summary>The level of the first reflections.</summary>
    public float ReflectionsLevel { get; set; }

    /// <summary>How late they come.</summary>
    public float ReflectionsDelay { get; set; }

    /// <summary>The level of the late reverberation.</summary>
    public float ReverbLevel { get; set; }

    /// <summary>How late it comes.</summary>
    public float ReverbDelay { get; set; }

    /// <summary>How much the echoes run into each other, in percent.</summary>
    public float Diffusion { get; set; }

    /// <summary>How many tones of its own the room has, in percent.</summary>
    public float Density { get; set; }

    /// <summary>What counts as a high tone, in Hz.</summary>
    public float HFReference { get; set; }

    /// <summary>What counts as a low tone, in Hz.</summary>
    public float LFReference { get; set; }

    SoundEffect ISoundFilter.MakeEffect() => new ReverbEffect();

    EffectSettings ISoundFilter.Settings(float distance) => Preset switch
    {
        ReverbPreset.Off => new(1),
        ReverbPreset.Room => new(1, 0.25f, 0.4f, 0.5f, 5, 0.7f),
        ReverbPreset.Hall => new(1, 0.35f, 2.2f, 0.4f, 25, 1),
        ReverbPreset.Cave => new(1, 0.5f, 3.5f, 0.15f, 30, 1),
        _ => new(Gain(DryLevel), Gain(Room + ReverbLevel), DecayTime, 1 - DecayHFRatio / 2, ReverbDelay * 1000, Diffusion / 100),
    };

    private static float Gain(float hundredths) => GroupNode.GainOf(hundredths / 100);
}

/// <summary>Ready-made rooms.</summary>
public enum ReverbPreset
{
    /// <summary>None.</summary>
    Off,
    /// <summary>A room.</summary>
    Room,
    /// <summary>A hall.</summary>
    Hall,
    /// <summary>A cave.</summary>
    Cave,
    /// <summary>The filter's own values.</summary>
    User,
}
