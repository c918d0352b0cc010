namespace GAS.Runtime;

/// <summary>The source of a cue: either an effect, or an ability with custom arguments.</summary>
public struct GameplayCueParameters
{
    public GameplayEffectSpec? sourceGameplayEffectSpec;
    public AbilitySpec? sourceAbilitySpec;
    public object[]? customArguments;
}
