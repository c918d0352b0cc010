namespace GAS.Runtime;

/// <summary>An ability with a timeline.</summary>
public abstract class TimelineAbilityT<T>(T abilityAsset) : AbstractAbility<T>(abilityAsset) where T : TimelineAbilityAssetBase;
