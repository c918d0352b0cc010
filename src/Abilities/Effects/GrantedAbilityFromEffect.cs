namespace GAS.Runtime;

/// <summary>An ability that an effect grants while it lives.</summary>
public class GrantedAbilityFromEffect(
    AbstractAbility? ability,
    int abilityLevel,
    GrantedAbilityActivationPolicy activationPolicy,
    GrantedAbilityDeactivationPolicy deactivationPolicy,
    GrantedAbilityRemovePolicy removePolicy)
{
    public GrantedAbilityFromEffect(GrantedAbilityConfig config)
        : this(AbilityFactory.Create(config.AbilityAsset!), config.AbilityLevel, config.ActivationPolicy, config.DeactivationPolicy, config.RemovePolicy) { }

    /// <summary>Null when the asset names a class that is no ability.</summary>
    public AbstractAbility? Ability { get; } = ability;
    public int AbilityLevel { get; } = abilityLevel;
    public GrantedAbilityActivationPolicy ActivationPolicy { get; } = activationPolicy;
    public GrantedAbilityDeactivationPolicy DeactivationPolicy { get; } = deactivationPolicy;
    public GrantedAbilityRemovePolicy RemovePolicy { get; } = removePolicy;

    public GrantedAbilitySpecFromEffect CreateSpec(GameplayEffectSpec sourceEffectSpec) => new(this, sourceEffectSpec);
}
