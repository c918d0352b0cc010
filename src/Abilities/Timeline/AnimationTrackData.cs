using Engine.Animation;

namespace GAS.Runtime;

/// <summary>Animations of the owner.</summary>
[Stored]
public class AnimationTrackData : TrackDataBase
{
    public List<AnimationCueClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.AnimationTracks.Add(this);
}

[Stored]
public class AnimationCueClipEvent : ClipEventBase
{
    /// <summary>The animator's state has its name.</summary>
    public MotionClip? animationClip;
}
