namespace GAS.Runtime;

/// <summary>An ability that one application of an effect has granted to its owner.</summary>
public class GrantedAbilitySpecFromEffect
{
    public GrantedAbilitySpecFromEffect(GrantedAbilityFromEffect grantedAbility, GameplayEffectSpec sourceEffectSpec)
    {
        GrantedAbility = grantedAbility;
        SourceEffectSpec = sourceEffectSpec;
        Owner = sourceEffectSpec.Owner;
        AbilityName = grantedAbility.Ability!.Name;

        AbilitySpec spec = Owner.GrantAbility(grantedAbility.Ability);
        spec.SetLevel(AbilityLevel);
        if (ActivationPolicy == GrantedAbilityActivationPolicy.WhenAdded)
            Owner.TryActivateAbility(AbilityName);
        if (RemovePolicy is GrantedAbilityRemovePolicy.WhenEnd or GrantedAbilityRemovePolicy.WhenCancelOrEnd)
            spec.RegisterEndAbility(RemoveSelf);
        if (RemovePolicy is GrantedAbilityRemovePolicy.WhenCancel or GrantedAbilityRemovePolicy.WhenCancelOrEnd)
            spec.RegisterCancelAbility(RemoveSelf);
    }

    public GrantedAbilityFromEffect GrantedAbility { get; }
    public GameplayEffectSpec SourceEffectSpec { get; }
    public AbilitySystemComponent Owner { get; }
    public string AbilityName { get; }

    public int AbilityLevel => GrantedAbility.AbilityLevel;
    public GrantedAbilityActivationPolicy ActivationPolicy => GrantedAbility.ActivationPolicy;
    public GrantedAbilityDeactivationPolicy DeactivationPolicy => GrantedAbility.DeactivationPolicy;
    public GrantedAbilityRemovePolicy RemovePolicy => GrantedAbility.RemovePolicy;

    /// <summary>The owner's current spec for this ability name; null if the owner no longer has the ability.</summary>
    public AbilitySpec? AbilitySpec => Owner.AbilityContainer.AbilitySpecs().GetValueOrDefault(AbilityName);

    public void RemoveSelf() => Owner.RemoveAbility(AbilityName);
}
