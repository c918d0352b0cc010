namespace GAS.Runtime;

/// <summary>The asset of a plain <see cref="TimelineAbility"/>.</summary>
public sealed class TimelineAbilityAsset : TimelineAbilityAssetT<TimelineAbility>;
