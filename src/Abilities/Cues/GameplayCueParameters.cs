namespace GAS.Runtime;

/// <summary>What a cue belongs to: an effect, or an ability with arguments.</summary>
public struct GameplayCueParameters
{
    public GameplayEffectSpec? sourceGameplayEffectSpec;
    public AbilitySpec? sourceAbilitySpec;
    public object[]? customArguments;
}
