namespace GAS.Runtime;

/// <summary>The authored definition of an effect.</summary>
public partial class GameplayEffectAsset : DataObject, IGameplayEffectData
{
    public string Description = "";

    public EffectsDurationPolicy DurationPolicy = EffectsDurationPolicy.Instant;
    public float Duration;
    public float Period;

    /// <summary>
    /// Runs once per period, even on targets that its own tags rule out, and doesn't know this effect's stacks. To spare invulnerable heroes, let their
    /// protection remove this effect.
    /// </summary>
    public GameplayEffectAsset? PeriodExecution;
    public int DurationFormulaId;

    public GameplayEffectStackingConfig Stacking = new();
    public GameplayEffectVFXConfig vFXConfig = new();
    public GrantedAbilityConfig[] GrantedAbilities = [];

    public GameplayTag[] AssetTags = [];
    public GameplayTag[] GrantedTags = [];
    public GameplayTag[] ApplicationRequiredTags = [];
    public GameplayTag[] OngoingRequiredTags = [];
    public GameplayTag[] RemoveGameplayEffectsWithTags = [];
    public GameplayTag[] ApplicationImmunityTags = [];

    public GameplayCueInstant[] CueOnExecute = [];
    public GameplayCueDurational[] CueDurational = [];
    public GameplayCueInstant[] CueOnAdd = [];
    public GameplayCueInstant[] CueOnRemove = [];
    public GameplayCueInstant[] CueOnActivate = [];
    public GameplayCueInstant[] CueOnDeactivate = [];

    public string GraphweaveAssetName = "";

    /// <summary>The effect applies only to targets whose <see cref="AttributeCounter"/> attribute is below this value; 0 disables the check.</summary>
    public float CounterValue;
    public string AttributeCounter = "AS_Fight.Poise";
    public DamageType DamageTypeField;

    public GameplayEffectModifier[] Modifiers = [];

    // Inputs to the game's damage formulas.
    public string ModifierParametersAttribute = "AS_Fight.ATK";
    public DataSourceType DamageRateSourceType;
    public DataSourceType FixedDamageSourceType;
    public double DamageRateValue = 1;
    public double FixedDamage;
    public float ReleaseRate = 1;
    public bool UsePetAttributes;
    public DataSourceType ArmorDamageSourceType;
    public double ArmorDamage;
    public DataSourceType CritRateSourceType;
    public ModifierOperationType CritRateOperation;
    public double CritRateFixNum;
    public DataSourceType CritDamageSourceType;
    public ModifierOperationType CritDamageOperation;
    public double CritDamageFixNum;
    public DataSourceType DefPercentSourceType;
    public double DefPercentFixNum;

    // Attribute trigger: if the comparison holds after the effect executes, the effects and abilities below are applied and granted.
    public AttributeTriggerCompareType TriggerCompareType;
    public string? TriggerAttributeName;
    public string? TriggerPercentAttributeName;
    public GETAttributeTriggerthan than;
    public float thanValue;
    public GameplayEffectAsset[] SourceThanExecution = [];
    public GameplayEffectAsset[] OwnerThanExecution = [];
    public AbilityAsset[] SourceThanAbility = [];
    public AbilityAsset[] OwnerThanAbility = [];

    public ExecutionCalculation[] Executions = [];

    public float PeriodForDurational { get => Period; set => Period = value; }

    public string GetDisplayName() => Name;

    public EffectsDurationPolicy GetDurationPolicy() => DurationPolicy;
    public float GetDuration() => Duration;
    public float GetPeriod() => Period;
    public IGameplayEffectData? GetPeriodExecution() => PeriodExecution.OrNull();
    public int GetDurationFormulaId() => DurationPolicy == EffectsDurationPolicy.Duration ? DurationFormulaId : 0;

    public GameplayTag[] GetAssetTags() => AssetTags ?? [];
    public GameplayTag[] GetGrantedTags() => GrantedTags ?? [];
    public GameplayTag[] GetRemoveGameplayEffectsWithTags() => RemoveGameplayEffectsWithTags ?? [];
    public GameplayTag[] GetApplicationRequiredTags() => ApplicationRequiredTags ?? [];
    public GameplayTag[] GetApplicationImmunityTags() => ApplicationImmunityTags ?? [];
    public GameplayTag[] GetOngoingRequiredTags() => OngoingRequiredTags ?? [];

    public GameplayCueInstant[] GetCueOnExecute() => CueOnExecute ?? [];
    public GameplayCueInstant[] GetCueOnRemove() => CueOnRemove ?? [];
    public GameplayCueInstant[] GetCueOnAdd() => CueOnAdd ?? [];
    public GameplayCueInstant[] GetCueOnActivate() => CueOnActivate ?? [];
    public GameplayCueInstant[] GetCueOnDeactivate() => CueOnDeactivate ?? [];
    public GameplayCueDurational[] GetCueDurational() => CueDurational ?? [];

    public GameplayEffectModifier[] GetModifiers() => Modifiers ?? [];
    public ExecutionCalculation[] GetExecutions() => Executions ?? [];
    public GrantedAbilityConfig[] GetGrantedAbilities() => GrantedAbilities ?? [];
    public GameplayEffectStacking GetStacking() => Stacking?.ToRuntimeData() ?? GameplayEffectStacking.None;
    public GameplayEffectVFX GetVFX() => vFXConfig?.ToRuntimeData() ?? default;

    public string GETModifierParametersAttribute() => ModifierParametersAttribute;
    public DataSourceType GETDamageRateSourceType() => DamageRateSourceType;
    public double GETModifierParametersDamageRateValue() => DamageRateValue;
    public DataSourceType GETFixedDamageSourceType() => FixedDamageSourceType;
    public double GETModifierParametersFixedDamage() => FixedDamage;
    public float GETModifierParametersReleaseRate() => ReleaseRate;
    public DataSourceType GETArmorDamageSourceType() => ArmorDamageSourceType;
    public double GETArmorDamage() => ArmorDamage;
    public DataSourceType GETCritRateSourceType() => CritRateSourceType;
    public ModifierOperationType GetCritRateOperation() => CritRateOperation;
    public double GETCritRateFixNum() => CritRateFixNum;
    public DataSourceType GETCritDamageSourceType() => CritDamageSourceType;
    public ModifierOperationType GetCritDamageOperation() => CritDamageOperation;
    public double GETCritDamageFixNum() => CritDamageFixNum;
    public DataSourceType GETDefPercentSourceType() => DefPercentSourceType;
    public double GETDefPercentFixNum() => DefPercentFixNum;

    public AttributeTriggerCompareType GetTriggerAttributeCompareType() => TriggerCompareType;
    public string GetTriggerAttributeName() => TriggerAttributeName!;
    public string GetGraphweaveAssetName() => GraphweaveAssetName;
    public string GetAttributeCounter() => AttributeCounter;
    public float GetCounterValue() => CounterValue;
    public string GetTriggerPercentAttributeName() => TriggerPercentAttributeName!;
    public GETAttributeTriggerthan GetThan() => than;
    public float GetThanValue() => thanValue;
    public GameplayEffectAsset[] GetSourceThanExecution() => SourceThanExecution ?? [];
    public GameplayEffectAsset[] GetOwnerThanExecution() => OwnerThanExecution ?? [];
    public AbilityAsset[] GetSourceThanAbility() => SourceThanAbility ?? [];
    public AbilityAsset[] GetOwnerThanAbility() => OwnerThanAbility ?? [];

    public DamageType GetDamageType() => DamageTypeField;
    public bool GETUsePetAttributes() => UsePetAttributes;

    /// <summary>Fills in the set and short names of modifiers for which the content gives only the full attribute name.</summary>
    protected override void OnLoaded()
    {
        foreach (ref GameplayEffectModifier modifier in GetModifiers().AsSpan())
        {
            if (string.IsNullOrEmpty(modifier.AttributeSetName))
                modifier.SplitName();
        }
    }
}
