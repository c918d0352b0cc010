namespace GAS.Runtime;

/// <summary>A cue that lasts.</summary>
public abstract class GameplayCueDurational : GameplayCue<GameplayCueDurationalSpec>
{
    // Both give what still has to be started, or null when the owner's tags are against it.
    public GameplayCueDurationalSpec? ApplyFrom(GameplayEffectSpec gameplayEffectSpec) =>
        Triggerable(gameplayEffectSpec.Owner) ? CreateSpec(new GameplayCueParameters { sourceGameplayEffectSpec = gameplayEffectSpec }) : null;

    public GameplayCueDurationalSpec? ApplyFrom(AbilitySpec abilitySpec, params object[] customArguments) =>
        Triggerable(abilitySpec.Owner) ? CreateSpec(new GameplayCueParameters { sourceAbilitySpec = abilitySpec, customArguments = customArguments }) : null;
}
