namespace GAS.Runtime;

/// <summary>Cues that fire once.</summary>
[Stored]
public class InstantCueTrackData : TrackDataBase
{
    public List<InstantCueMarkEvent> markEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.InstantCues.Add(this);
}
