namespace GAS.Runtime;

/// <summary>The ability of a <see cref="TimelineAbilityAsset"/>.</summary>
public sealed class TimelineAbility(TimelineAbilityAssetBase abilityAsset) : TimelineAbilityT<TimelineAbilityAssetBase>(abilityAsset)
{
    public override AbilitySpec CreateSpec(AbilitySystemComponent owner) => new TimelineAbilitySpec(this, owner);
}
