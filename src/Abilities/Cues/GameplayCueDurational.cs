namespace GAS.Runtime;

/// <summary>A cue that runs as long as its effect or timeline clip.</summary>
public abstract class GameplayCueDurational : GameplayCue<GameplayCueDurationalSpec>
{
    // Both overloads return a spec that the caller must start with OnAdd, or null if the owner's tags rule the cue out.
    public GameplayCueDurationalSpec? ApplyFrom(GameplayEffectSpec gameplayEffectSpec) =>
        Triggerable(gameplayEffectSpec.Owner) ? CreateSpec(new GameplayCueParameters { sourceGameplayEffectSpec = gameplayEffectSpec }) : null;

    public GameplayCueDurationalSpec? ApplyFrom(AbilitySpec abilitySpec, params object[] customArguments) =>
        Triggerable(abilitySpec.Owner) ? CreateSpec(new GameplayCueParameters { sourceAbilitySpec = abilitySpec, customArguments = customArguments }) : null;
}
