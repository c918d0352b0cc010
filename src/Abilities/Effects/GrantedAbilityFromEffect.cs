namespace GAS.Runtime;

/// <summary>An ability that an effect grants, with the policies for activating, ending and removing it.</summary>
public class GrantedAbilityFromEffect(
    AbstractAbility? ability,
    int abilityLevel,
    GrantedAbilityActivationPolicy activationPolicy,
    GrantedAbilityDeactivationPolicy deactivationPolicy,
    GrantedAbilityRemovePolicy removePolicy)
{
    public GrantedAbilityFromEffect(GrantedAbilityConfig config)
        : this(AbilityFactory.Create(config.AbilityAsset!), config.AbilityLevel, config.ActivationPolicy, config.DeactivationPolicy, config.RemovePolicy) { }

    /// <summary>The granted ability; null if the asset's class is not an ability.</summary>
    public AbstractAbility? Ability { get; } = ability;
    public int AbilityLevel { get; } = abilityLevel;
    public GrantedAbilityActivationPolicy ActivationPolicy { get; } = activationPolicy;
    public GrantedAbilityDeactivationPolicy DeactivationPolicy { get; } = deactivationPolicy;
    public GrantedAbilityRemovePolicy RemovePolicy { get; } = removePolicy;

    public GrantedAbilitySpecFromEffect CreateSpec(GameplayEffectSpec sourceEffectSpec) => new(this, sourceEffectSpec);
}
