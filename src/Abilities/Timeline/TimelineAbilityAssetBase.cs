namespace GAS.Runtime;

/// <summary>An ability authored as a timeline at 30 frames per second. Marks fire at one frame; clips span a range of frames.</summary>
public abstract class TimelineAbilityAssetBase : AbilityAsset
{
    /// <summary>
    /// If true, the owner's <see cref="attributeName"/> attribute sets the playback speed. The owner's animator keeps it after the skill: set the animator's
    /// speed again with the next animation.
    /// </summary>
    public bool originalSpeedPlayback;

    /// <summary>The full name ("Set.Attribute") of the attribute that sets the playback speed.</summary>
    public string attributeName = "";

    /// <summary>If true, the ability stays active after the last frame until game code ends it.</summary>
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
