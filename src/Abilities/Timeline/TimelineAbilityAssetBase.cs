namespace GAS.Runtime;

/// <summary>An ability as a timeline of frames, 30 a second: marks happen at one frame, clips last for several.</summary>
public abstract class TimelineAbilityAssetBase : AbilityAsset
{
    /// <summary>Whether it runs as fast as an attribute of its owner says.</summary>
    public bool originalSpeedPlayback;

    /// <summary>That attribute, "Set.Attribute".</summary>
    public string attributeName = "";

    /// <summary>Whether the game ends the ability, not the end of the timeline.</summary>
    public bool manualEndAbility;
    public int FrameCount;

    public List<DurationalCueTrackData> DurationalCues = [];
    public List<InstantCueTrackData> InstantCues = [];
    public List<ReleaseGameplayEffectTrackData> ReleaseGameplayEffect = [];
    public List<BuffGameplayEffectTrackData> BuffGameplayEffects = [];
    public List<TaskMarkEventTrackData> InstantTasks = [];
    public List<TaskClipEventTrackData> OngoingTasks = [];
    public List<AnimationTrackData> AnimationTracks = [];
    public List<SoundEffectTrackData> SoundEffectTracks = [];
    public List<FXTrackData> FxTracks = [];
    public List<ReleaseDurationGameplayEffectTrackData> ReleaseDurationGameplayEffect = [];
}
