namespace GAS.Runtime;

/// <summary>Defines an instant effect in code instead of in an asset.</summary>
public class InstantGameplayEffectData(string name) : IGameplayEffectData
{
    public string Name { get; } = name;
    public GameplayTag[] ApplicationRequiredTags { get; set; } = [];
    public GameplayTag[] ApplicationImmunityTags { get; set; } = [];
    public GameplayTag[] RemoveGameplayEffectsWithTags { get; set; } = [];
    public GameplayCueInstant[] CueOnExecute { get; set; } = [];
    public GameplayEffectModifier[] Modifiers { get; set; } = [];

    public string GetDisplayName() => Name;

    public virtual EffectsDurationPolicy GetDurationPolicy() => EffectsDurationPolicy.Instant;
    public virtual float GetDuration() => -1;
    public virtual float GetPeriod() => 0;
    public virtual IGameplayEffectData? GetPeriodExecution() => null;
    public int GetDurationFormulaId() => 0;

    public virtual GameplayTag[] GetAssetTags() => [];
    public virtual GameplayTag[] GetGrantedTags() => [];
    public GameplayTag[] GetRemoveGameplayEffectsWithTags() => RemoveGameplayEffectsWithTags;
    public GameplayTag[] GetApplicationRequiredTags() => ApplicationRequiredTags;
    public GameplayTag[] GetApplicationImmunityTags() => ApplicationImmunityTags;
    public virtual GameplayTag[] GetOngoingRequiredTags() => [];

    public GameplayCueInstant[] GetCueOnExecute() => CueOnExecute;
    public virtual GameplayCueInstant[] GetCueOnRemove() => [];
    public virtual GameplayCueInstant[] GetCueOnAdd() => [];
    public virtual GameplayCueInstant[] GetCueOnActivate() => [];
    public virtual GameplayCueInstant[] GetCueOnDeactivate() => [];
    public virtual GameplayCueDurational[] GetCueDurational() => [];

    public GameplayEffectModifier[] GetModifiers() => Modifiers;
    public virtual ExecutionCalculation[] GetExecutions() => [];
    public virtual GrantedAbilityConfig[] GetGrantedAbilities() => [];
    public virtual GameplayEffectStacking GetStacking() => GameplayEffectStacking.None;
    public GameplayEffectVFX GetVFX() => default;

    public string GETModifierParametersAttribute() => "";
    public DataSourceType GETDamageRateSourceType() => DataSourceType.Value;
    public double GETModifierParametersDamageRateValue() => 0;
    public DataSourceType GETFixedDamageSourceType() => DataSourceType.Value;
    public double GETModifierParametersFixedDamage() => 0;
    public float GETModifierParametersReleaseRate() => 0;
    public DataSourceType GETArmorDamageSourceType() => DataSourceType.Value;
    public double GETArmorDamage() => 0;
    public DataSourceType GETCritRateSourceType() => DataSourceType.Value;
    public ModifierOperationType GetCritRateOperation() => ModifierOperationType.None;
    public double GETCritRateFixNum() => 0;
    public DataSourceType GETCritDamageSourceType() => DataSourceType.Value;
    public ModifierOperationType GetCritDamageOperation() => ModifierOperationType.None;
    public double GETCritDamageFixNum() => 0;
    public DataSourceType GETDefPercentSourceType() => DataSourceType.Value;
    public double GETDefPercentFixNum() => 0;

    public AttributeTriggerCompareType GetTriggerAttributeCompareType() => AttributeTriggerCompareType.None;
    public string GetTriggerAttributeName() => "";
    public string GetGraphweaveAssetName() => "";
    public string GetAttributeCounter() => "";
    public float GetCounterValue() => 0;
    public string GetTriggerPercentAttributeName() => "";
    public GETAttributeTriggerthan GetThan() => GETAttributeTriggerthan.LessThan;
    public float GetThanValue() => 0;
    public GameplayEffectAsset[] GetSourceThanExecution() => [];
    public GameplayEffectAsset[] GetOwnerThanExecution() => [];
    public AbilityAsset[] GetSourceThanAbility() => [];
    public AbilityAsset[] GetOwnerThanAbility() => [];

    public DamageType GetDamageType() => DamageType.None;
    public bool GETUsePetAttributes() => false;
}
