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

/// <summary>An instant cue at work for one owner.</summary>
public abstract class GameplayCueInstantSpec(GameplayCueInstant cue, GameplayCueParameters parameters) : GameplayCueSpec(cue, parameters)
{
    public abstract void Trigger();
}

/// <summary>The spec of cues of one class.</summary>
public abstract class GameplayCueInstantSpec<T>(T cue, GameplayCueParameters parameters) : GameplayCueInstantSpec(cue, parameters) where T : GameplayCueInstant
{
    public readonly T cue = cue;
}
