namespace GAS.Runtime;

/// <summary>The authored form of <see cref="GrantedAbilityFromEffect"/>.</summary>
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
