namespace GAS.Runtime;

/// <summary>A track that plays animations on the owner.</summary>
[Stored]
public class AnimationTrackData : TrackDataBase
{
    public List<AnimationCueClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.AnimationTracks.Add(this);
}
