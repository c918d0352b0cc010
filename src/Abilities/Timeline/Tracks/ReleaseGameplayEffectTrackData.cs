namespace GAS.Runtime;

/// <summary>Effects released on caught targets.</summary>
[Stored]
public class ReleaseGameplayEffectTrackData : TrackDataBase
{
    public List<ReleaseGameplayEffectMarkEvent> markEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.ReleaseGameplayEffect.Add(this);
}
