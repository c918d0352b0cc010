namespace GAS.Runtime;

/// <summary>An ability with a timeline.</summary>
public abstract class TimelineAbilityT<T>(T abilityAsset) : AbstractAbility<T>(abilityAsset) where T : TimelineAbilityAssetBase;

/// <summary>The ability of a <see cref="TimelineAbilityAsset"/>.</summary>
public sealed class TimelineAbility(TimelineAbilityAssetBase abilityAsset) : TimelineAbilityT<TimelineAbilityAssetBase>(abilityAsset)
{
    public override AbilitySpec CreateSpec(AbilitySystemComponent owner) => new TimelineAbilitySpec(this, owner);
}
