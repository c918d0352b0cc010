namespace GAS.Runtime;

/// <summary>A cue that fires once.</summary>
public abstract class GameplayCueInstant : GameplayCue<GameplayCueInstantSpec>
{
    public virtual void ApplyFrom(GameplayEffectSpec gameplayEffectSpec)
    {
        if (Triggerable(gameplayEffectSpec.Owner))
            CreateSpec(new GameplayCueParameters { sourceGameplayEffectSpec = gameplayEffectSpec })?.Trigger();
    }

    public virtual void ApplyFrom(AbilitySpec abilitySpec, params object[] customArguments)
    {
        if (Triggerable(abilitySpec.Owner))
            CreateSpec(new GameplayCueParameters { sourceAbilitySpec = abilitySpec, customArguments = customArguments })?.Trigger();
    }
}
