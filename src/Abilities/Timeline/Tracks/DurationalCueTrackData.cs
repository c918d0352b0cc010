namespace GAS.Runtime;

/// <summary>A track of durational cues.</summary>
[Stored]
public class DurationalCueTrackData : TrackDataBase
{
    public List<DurationalCueClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.DurationalCues.Add(this);
}
