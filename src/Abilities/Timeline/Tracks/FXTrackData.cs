using GAS.Runtime;

/// <summary>A track of visual effects.</summary>
[Stored]
public class FXTrackData : TrackDataBase
{
    public List<FxClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.FxTracks.Add(this);
}
