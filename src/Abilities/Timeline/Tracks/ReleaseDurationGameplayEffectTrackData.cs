namespace GAS.Runtime;

/// <summary>A track whose clips keep an effect on the selected targets.</summary>
[Stored]
public class ReleaseDurationGameplayEffectTrackData : TrackDataBase
{
    public List<ReleaseDurationGameplayEffectClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.ReleaseDurationGameplayEffect.Add(this);

    public override void DefaultInit() => trackName = "ReleaseDurationEffect";
}
