namespace GAS.Runtime;

/// <summary>The timeline of a <see cref="TimelineAbility"/>.</summary>
public sealed class TimelineAbilityAsset : TimelineAbilityAssetT<TimelineAbility>;
