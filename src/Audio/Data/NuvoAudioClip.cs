namespace Tovin.NuvoAudio.Data;

[Stored]
public class NuvoAudioClip : INuvoAudioClip
{
    public SoundClip? AudioClip;

    /// <summary>The weight in random mode, the lowest velocity in velocity mode.</summary>
    public int Weight;

    [Stored] public float Volume { get; set; } = AudioConstant.FullVolume;

    [Stored] public float Delay { get; set; }

    [Stored] public float StartPosition { get; set; }

    [Stored] public float EndPosition { get; set; }

    [Stored] public float FadeIn { get; set; }

    [Stored] public float FadeOut { get; set; }

    public int Velocity => Weight;

    /// <summary>Has played in the current shuffle cycle.</summary>
    public bool IsUsed { get; set; }

    /// <summary>Closed the previous shuffle cycle.</summary>
    public bool IsLastUsed { get; set; }

    public SoundClip? GetAudioClip() => AudioClip;

    public bool IsValid() => AudioClip != null;

    public bool IsAddressablesAvailable() => false;

    public static class NameOf
    {
        public const string AudioClip = "AudioClip";
        public const string AudioClipAssetReference = "AudioClipAssetReference";
    }
}
