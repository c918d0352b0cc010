using GAS.Runtime;

/// <summary>Sounds.</summary>
[Stored]
public class SoundEffectTrackData : TrackDataBase
{
    public List<SoundEffectClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.SoundEffectTracks.Add(this);
}
