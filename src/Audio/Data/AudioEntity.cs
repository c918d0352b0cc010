namespace Tovin.NuvoAudio.Data;

/// <summary>One sound of a bank. Content must set <see cref="MasterVolume"/> and <see cref="Pitch"/>: left at 0, it is silent and endless.</summary>
[Stored]
public class AudioEntity : IAudioEntity, IReadOnlyAudioEntity
{
    public MulticlipsPlayMode MulticlipsPlayMode;
    public NuvoAudioClip[]? Clips;

    [Stored] internal PlaybackGroup? _group;

    private PlaybackGroup? upperGroup;

    [Stored] public string? Name { get; set; }

    [Stored] public string? ID { get; set; }

    [Stored] public NuvoAudioType AudioType { get; set; }

    [Stored] public float MasterVolume { get; set; }

    [Stored] public bool Loop { get; set; }

    [Stored] public bool SeamlessLoop { get; set; }

    /// <summary>The cross-fade of a seamless loop, in seconds.</summary>
    [Stored] public float TransitionTime { get; set; }

    [Stored] public SpatialSetting? SpatialSetting { get; set; }

    [Stored] public int Priority { get; set; }

    [Stored] public float Pitch { get; set; }

    /// <summary>The full width of the random spread around <see cref="Pitch"/>.</summary>
    [Stored] public float PitchRandomRange { get; set; }

    /// <summary>The full width of the random spread around <see cref="MasterVolume"/>.</summary>
    [Stored] public float VolumeRandomRange { get; set; }

    [Stored] public RandomFlag RandomFlags { get; set; }

    public MulticlipsPlayMode PlayMode => MulticlipsPlayMode;

    /// <summary>The sound's own group, or else its bank's.</summary>
    public PlaybackGroup? PlaybackGroup => _group.OrNull() ?? upperGroup;

    IReadOnlyList<INuvoAudioClip> IReadOnlyAudioEntity.Clips => Clips ?? [];

    public static float GetRandomValue(float baseValue, float range) => baseValue + (App.Random.NextSingle() - 0.5f) * range;

    public bool Validate() => Utility.Validate(Name, Clips, ID);

    public void LinkPlaybackGroup(PlaybackGroup? upperGroup)
    {
        if (_group != null)
            _group.SetParent(upperGroup);
        else
            this.upperGroup = upperGroup;
    }

    public INuvoAudioClip? PickNewClip() => PickNewClip(0);

    public INuvoAudioClip? PickNewClip(int context) => PickNewClip(context, out _);

    public INuvoAudioClip? PickNewClip(int context, out int index) => Utility.PickNewOne(Clips, MulticlipsPlayMode, ID, out index, context);

    public float GetMasterVolume() => GetRandomValue(MasterVolume, RandomFlag.Volume);

    public float GetPitch() => GetRandomValue(Pitch, RandomFlag.Pitch);

    public float GetRandomValue(float baseValue, RandomFlag flag) => !RandomFlags.Contains(flag) ? baseValue : flag switch
    {
        RandomFlag.Volume => GetRandomValue(baseValue, VolumeRandomRange),
        RandomFlag.Pitch => GetRandomValue(baseValue, PitchRandomRange),
        _ => throw new InvalidOperationException($"A random value is drawn for either pitch or volume, not for {flag}."),
    };

    public bool HasLoop(out LoopType loopType, out float transitionTime)
    {
        loopType = LoopType.None;
        transitionTime = 0;
        if (Loop)
        {
            loopType = LoopType.Loop;
        }
        else if (SeamlessLoop)
        {
            loopType = LoopType.SeamlessLoop;
            transitionTime = TransitionTime;
        }
        else if (MulticlipsPlayMode == MulticlipsPlayMode.Chained)
        {
            RuntimeSetting setting = SoundManager.Instance.Setting;
            loopType = setting.DefaultChainedPlayModeLoop;
            transitionTime = setting.DefaultChainedPlayModeTransitionTime;
        }

        return loopType != LoopType.None;
    }

    public void ResetShuffleInUseState() => ShuffleClipStrategy.ResetIsUse(Clips ?? []);

    public override string ToString() => Name ?? "";
}
