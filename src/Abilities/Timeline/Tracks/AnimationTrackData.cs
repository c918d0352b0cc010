namespace GAS.Runtime;

/// <summary>Animations of the owner.</summary>
[Stored]
public class AnimationTrackData : TrackDataBase
{
    public List<AnimationCueClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.AnimationTracks.Add(this);
}
