namespace GAS.Runtime;

/// <summary>A track whose clips keep an effect on the owner.</summary>
[Stored]
public class BuffGameplayEffectTrackData : TrackDataBase
{
    public List<BuffGameplayEffectClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.BuffGameplayEffects.Add(this);

    public override void DefaultInit() => trackName = "Buff";
}
