namespace Tovin.NuvoAudio.Data;

/// <summary>The authored values of a sound.</summary>
public interface IReadOnlyAudioEntity : IEntityIdentity
{
    IReadOnlyList<INuvoAudioClip> Clips { get; }

    float MasterVolume { get; }

    bool Loop { get; }

    bool SeamlessLoop { get; }

    float TransitionTime { get; }

    SpatialSetting? SpatialSetting { get; }

    int Priority { get; }

    float Pitch { get; }

    float PitchRandomRange { get; }

    float VolumeRandomRange { get; }

    RandomFlag RandomFlags { get; }

    PlaybackGroup? PlaybackGroup { get; }

    MulticlipsPlayMode PlayMode { get; }
}
