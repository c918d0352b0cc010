namespace GAS.Runtime;

/// <summary>One owner's instance of a cue.</summary>
public abstract class GameplayCueSpec(GameplayCue cue, GameplayCueParameters parameters)
{
    protected readonly GameplayCue _cue = cue;
    protected readonly GameplayCueParameters _parameters = parameters;

    public AbilitySystemComponent? Owner { get; } = parameters.sourceGameplayEffectSpec != null
        ? parameters.sourceGameplayEffectSpec.Owner
        : parameters.sourceAbilitySpec?.Owner;

    public virtual bool Triggerable() => _cue.Triggerable(Owner);
}
