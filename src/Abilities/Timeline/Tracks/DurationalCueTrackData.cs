namespace GAS.Runtime;

/// <summary>Cues that run for a while.</summary>
[Stored]
public class DurationalCueTrackData : TrackDataBase
{
    public List<DurationalCueClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.DurationalCues.Add(this);
}
