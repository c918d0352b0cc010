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

        AbilitySpec ability = Owner.AbilityContainer.Grant(grantedAbility.Ability);
        if (RemovePolicy is GrantedAbilityRemovePolicy.None or GrantedAbilityRemovePolicy.SyncWithEffect)
            ability.Grants++;
        ability.SetLevel(AbilityLevel);
        if (ActivationPolicy == GrantedAbilityActivationPolicy.WhenAdded)
            Activate();
        // An ability that ends during this first activation isn't removed by its end yet.
        ability.IsLostAtEnd |= RemovePolicy is GrantedAbilityRemovePolicy.WhenEnd or GrantedAbilityRemovePolicy.WhenCancelOrEnd;
        ability.IsLostAtCancel |= RemovePolicy is GrantedAbilityRemovePolicy.WhenCancel or GrantedAbilityRemovePolicy.WhenCancelOrEnd;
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

    internal void Activate() => Owner.AbilityContainer.TryActivateAbility(AbilityName);

    internal void End() => Owner.AbilityContainer.EndAbility(AbilityName);

    /// <summary>Called once the effect is removed. Removes the ability if the policy says so and the owner doesn't have it from elsewhere too.</summary>
    internal void Release()
    {
        if (RemovePolicy != GrantedAbilityRemovePolicy.SyncWithEffect || AbilitySpec is not { } granted || --granted.Grants > 0)
            return;
        if (GASLog.IsLog)
        {
            GASLog.Info($"<color=#d24cff>GASAbility_TryCancel</color>  [{AbilityName}] 【Source】={GASLog.NameOf(Owner)}"
                + $"  GrantedAbilities - 移除SyncWithEffect:  [{SourceEffectSpec.GameplayEffect.GameplayEffectName}]");
        }

        granted.TryCancelAbility();
        Owner.AbilityContainer.Remove(granted);
    }
}
