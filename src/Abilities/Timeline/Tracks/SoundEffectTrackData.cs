using GAS.Runtime;

/// <summary>A track of sound effects.</summary>
[Stored]
public class SoundEffectTrackData : TrackDataBase
{
    public List<SoundEffectClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.SoundEffectTracks.Add(this);
}
