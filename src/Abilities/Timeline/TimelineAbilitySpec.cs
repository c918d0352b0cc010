namespace GAS.Runtime;

/// <summary>The spec of a <see cref="TimelineAbility"/>.</summary>
public sealed class TimelineAbilitySpec(TimelineAbility ability, AbilitySystemComponent owner) : TimelineAbilitySpecT<TimelineAbility>(ability, owner);
