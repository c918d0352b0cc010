namespace GAS.Runtime;

/// <summary>A track of instant cues.</summary>
[Stored]
public class InstantCueTrackData : TrackDataBase
{
    public List<InstantCueMarkEvent> markEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.InstantCues.Add(this);
}
