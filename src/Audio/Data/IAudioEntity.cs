namespace Tovin.NuvoAudio.Data;

/// <summary>What a player needs of a sound.</summary>
public interface IAudioEntity
{
    PlaybackGroup? PlaybackGroup { get; }

    SpatialSetting? SpatialSetting { get; }

    int Priority { get; }

    MulticlipsPlayMode PlayMode { get; }

    bool HasLoop(out LoopType loopType, out float transitionTime);

    /// <summary>Picks a clip, which advances a sequence or shuffle. Null when there is none to play.</summary>
    INuvoAudioClip? PickNewClip();

    /// <summary>Picks a clip for a velocity or a <see cref="PlaybackStage"/>.</summary>
    INuvoAudioClip? PickNewClip(int context);

    /// <summary>The volume for one pass, with its random spread.</summary>
    float GetMasterVolume();

    /// <summary>The pitch for one play, with its random spread.</summary>
    float GetPitch();

    float GetRandomValue(float baseValue, RandomFlag flag);

    void ResetShuffleInUseState();
}
