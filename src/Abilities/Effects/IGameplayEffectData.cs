namespace GAS.Runtime;

/// <summary>The definition that a <see cref="GameplayEffect"/> is built from. Cue arrays may be null; the other arrays must not be.</summary>
public interface IGameplayEffectData
{
    string GetDisplayName();

    EffectsDurationPolicy GetDurationPolicy();
    float GetDuration();
    float GetPeriod();
    IGameplayEffectData? GetPeriodExecution();
    int GetDurationFormulaId();

    GameplayTag[] GetAssetTags();
    GameplayTag[] GetGrantedTags();
    GameplayTag[] GetRemoveGameplayEffectsWithTags();
    GameplayTag[] GetApplicationRequiredTags();
    GameplayTag[] GetApplicationImmunityTags();
    GameplayTag[] GetOngoingRequiredTags();

    GameplayCueInstant[] GetCueOnExecute();
    GameplayCueInstant[] GetCueOnRemove();
    GameplayCueInstant[] GetCueOnAdd();
    GameplayCueInstant[] GetCueOnActivate();
    GameplayCueInstant[] GetCueOnDeactivate();
    GameplayCueDurational[] GetCueDurational();

    GameplayEffectModifier[] GetModifiers();
    ExecutionCalculation[] GetExecutions();
    GrantedAbilityConfig[] GetGrantedAbilities();
    GameplayEffectStacking GetStacking();
    GameplayEffectVFX GetVFX();

    string GETModifierParametersAttribute();
    DataSourceType GETDamageRateSourceType();
    double GETModifierParametersDamageRateValue();
    DataSourceType GETFixedDamageSourceType();
    double GETModifierParametersFixedDamage();
    float GETModifierParametersReleaseRate();
    DataSourceType GETArmorDamageSourceType();
    double GETArmorDamage();
    DataSourceType GETCritRateSourceType();
    ModifierOperationType GetCritRateOperation();
    double GETCritRateFixNum();
    DataSourceType GETCritDamageSourceType();
    ModifierOperationType GetCritDamageOperation();
    double GETCritDamageFixNum();
    DataSourceType GETDefPercentSourceType();
    double GETDefPercentFixNum();

    AttributeTriggerCompareType GetTriggerAttributeCompareType();
    string GetTriggerAttributeName();
    string GetGraphweaveAssetName();
    string GetAttributeCounter();
    float GetCounterValue();
    string GetTriggerPercentAttributeName();
    GETAttributeTriggerthan GetThan();
    float GetThanValue();
    GameplayEffectAsset[] GetSourceThanExecution();
    GameplayEffectAsset[] GetOwnerThanExecution();
    AbilityAsset[] GetSourceThanAbility();
    AbilityAsset[] GetOwnerThanAbility();

    DamageType GetDamageType();
    bool GETUsePetAttributes();
}
