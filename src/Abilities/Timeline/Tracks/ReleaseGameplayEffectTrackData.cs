namespace GAS.Runtime;

/// <summary>A track whose marks apply effects to the selected targets.</summary>
[Stored]
public class ReleaseGameplayEffectTrackData : TrackDataBase
{
    public List<ReleaseGameplayEffectMarkEvent> markEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.ReleaseGameplayEffect.Add(this);
}
