namespace GAS.Runtime;

/// <summary>Effects held on caught targets.</summary>
[Stored]
public class ReleaseDurationGameplayEffectTrackData : TrackDataBase
{
    public List<ReleaseDurationGameplayEffectClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.ReleaseDurationGameplayEffect.Add(this);

    public override void DefaultInit() => trackName = "ReleaseDurationEffect";
}
