namespace GAS.Runtime;

/// <summary>An ability that an effect grants, as authors write it.</summary>
[Stored]
public struct GrantedAbilityConfig
{
    public const int LABEL_WIDTH = 50;

    public AbilityAsset? AbilityAsset;
    public int AbilityLevel;
    public GrantedAbilityActivationPolicy ActivationPolicy;
    public GrantedAbilityDeactivationPolicy DeactivationPolicy;
    public GrantedAbilityRemovePolicy RemovePolicy;
}
