namespace GAS.Runtime;

/// <summary>Makes an instant cue of a visual-scripting graph; null for none.</summary>
public delegate GameplayCueInstant? InstantGraphweave(string fCName);

/// <summary>Makes a cue of an instant effect's own visual; null for none.</summary>
public delegate GameplayCueInstant? InstanceCueInstant(GameplayEffectVFX vfx);

/// <summary>Makes a cue of a lasting effect's own visual; null for none.</summary>
public delegate GameplayCueDurational? InstanceCueDurational(GameplayEffectVFX vfx);

/// <summary>A rule that changes an entity: once, for a time, or as long as it stays. It never changes; each application is a <see cref="GameplayEffectSpec"/>.</summary>
public class GameplayEffect
{
    // Set by the game; asked only while an effect is built.
    public static InstantGraphweave? InstantGraphweaveCallBack;
    public static InstanceCueInstant? InstanceCueInstantCallBack;
    public static InstanceCueDurational? InstanceCueDurationalCallBack;

    // Fields, since these are large and read often.
    public readonly GameplayEffectTagContainer TagContainer;
    public readonly GameplayEffectStacking Stacking;
    public readonly GameplayEffectVFX Vfx;

    static GameplayEffect() => App.Ended += static () =>
    {
        InstantGraphweaveCallBack = null;
        InstanceCueInstantCallBack = null;
        InstanceCueDurationalCallBack = null;
    };

    public GameplayEffect(IGameplayEffectData data)
    {
        if (data is null)
            throw new ArgumentException("GE data can't be null!");

        GameplayEffectName = data.GetDisplayName();
        DurationPolicy = data.GetDurationPolicy();
        Duration = data.GetDuration();
        Period = data.GetPeriod();
        DurationFormulaId = data.GetDurationFormulaId();
        TagContainer = new GameplayEffectTagContainer(data);
        PeriodExecution = data.GetPeriodExecution() is { } period ? new GameplayEffect(period) : null;

        CueOnExecute = data.GetCueOnExecute() ?? [];
        CueOnRemove = data.GetCueOnRemove() ?? [];
        CueOnAdd = data.GetCueOnAdd() ?? [];
        CueOnActivate = data.GetCueOnActivate() ?? [];
        CueOnDeactivate = data.GetCueOnDeactivate() ?? [];
        CueDurational = data.GetCueDurational() ?? [];
        Modifiers = data.GetModifiers();
        Executions = data.GetExecutions();
        GrantedAbilities = [.. data.GetGrantedAbilities().Where(config => config.AbilityAsset != null).Select(config => new GrantedAbilityFromEffect(config))];
        Stacking = data.GetStacking();
        Vfx = data.GetVFX();

        TriggerCompareType = data.GetTriggerAttributeCompareType();
        TriggerAttributeName = data.GetTriggerAttributeName();
        TriggerPercentAttributeName = data.GetTriggerPercentAttributeName();
        than = data.GetThan();
        thanValue = data.GetThanValue();
        SourceThanExecution = data.GetSourceThanExecution();
        OwnerThanExecution = data.GetOwnerThanExecution();
        SourceThanAbility = data.GetSourceThanAbility();
        OwnerThanAbility = data.GetOwnerThanAbility();

        ModifierParametersAttribute = data.GETModifierParametersAttribute();
        DamageRateSourceType = data.GETDamageRateSourceType();
        DamageRateValue = data.GETModifierParametersDamageRateValue();
        FixedDamageSourceType = data.GETFixedDamageSourceType();
        FixedDamage = data.GETModifierParametersFixedDamage();
        ReleaseRate = data.GETModifierParametersReleaseRate();
        UsePetAttributes = data.GETUsePetAttributes();
        ArmorDamageSourceType = data.GETArmorDamageSourceType();
        ArmorDamage = data.GETArmorDamage();
        CritRateSourceType = data.GETCritRateSourceType();
        CritRateOperation = data.GetCritRateOperation();
        CritRateFixNum = data.GETCritRateFixNum();
        CritDamageSourceType = data.GETCritDamageSourceType();
        CritDamageOperation = data.GetCritDamageOperation();
        CritDamageFixNum = data.GETCritDamageFixNum();
        DefPercentSourceType = data.GETDefPercentSourceType();
        DefPercentFixNum = data.GETDefPercentFixNum();

        GraphweaveAssetName = data.GetGraphweaveAssetName();
        AttributeCounter = data.GetAttributeCounter();
        CounterValue = data.GetCounterValue();
        EffectDamageType = data.GetDamageType();

        if (!string.IsNullOrEmpty(GraphweaveAssetName) && DurationPolicy == EffectsDurationPolicy.Instant)
            CueOnExecute = With(CueOnExecute, InstantGraphweaveCallBack?.Invoke(GraphweaveAssetName));
        if (Vfx.fxTemplate != null && DurationPolicy == EffectsDurationPolicy.Instant)
            CueOnExecute = With(CueOnExecute, InstanceCueInstantCallBack?.Invoke(Vfx));
        else if (Vfx.fxTemplate != null)
            CueDurational = With(CueDurational, InstanceCueDurationalCallBack?.Invoke(Vfx));
    }

    public string GameplayEffectName { get; }
    public EffectsDurationPolicy DurationPolicy { get; }

    /// <summary>In seconds.</summary>
    public float Duration { get; }

    /// <summary>In seconds; 0 for none.</summary>
    public float Period { get; }

    /// <summary>Executed once in each period.</summary>
    public GameplayEffect? PeriodExecution { get; }
    public int DurationFormulaId { get; }

    public AttributeTriggerCompareType TriggerCompareType { get; }
    public string? TriggerAttributeName { get; }
    public string? TriggerPercentAttributeName { get; }
    public GETAttributeTriggerthan than { get; }
    public float thanValue { get; }
    public GameplayEffectAsset[] SourceThanExecution { get; }
    public GameplayEffectAsset[] OwnerThanExecution { get; }
    public AbilityAsset[] SourceThanAbility { get; }
    public AbilityAsset[] OwnerThanAbility { get; }

    public string GraphweaveAssetName { get; }

    /// <summary>Only targets whose counter attribute is below the value receive the effect; a value of 0 ignores it.</summary>
    public string AttributeCounter { get; }
    public float CounterValue { get; }

    public GameplayCueInstant[] CueOnExecute { get; }
    public GameplayCueInstant[] CueOnRemove { get; }
    public GameplayCueInstant[] CueOnAdd { get; }
    public GameplayCueInstant[] CueOnActivate { get; }
    public GameplayCueInstant[] CueOnDeactivate { get; }
    public GameplayCueDurational[] CueDurational { get; }

    public GameplayEffectModifier[] Modifiers { get; }
    public ExecutionCalculation[] Executions { get; }

    // For the damage formulas of the game.
    public string ModifierParametersAttribute { get; }
    public DataSourceType DamageRateSourceType { get; }
    public double DamageRateValue { get; }
    public DataSourceType FixedDamageSourceType { get; }
    public double FixedDamage { get; }
    public float ReleaseRate { get; }
    public bool UsePetAttributes { get; }
    public DataSourceType ArmorDamageSourceType { get; }
    public double ArmorDamage { get; }
    public DataSourceType CritRateSourceType { get; }
    public ModifierOperationType CritRateOperation { get; }
    public double CritRateFixNum { get; }
    public DataSourceType CritDamageSourceType { get; }
    public ModifierOperationType CritDamageOperation { get; }
    public double CritDamageFixNum { get; }
    public DataSourceType DefPercentSourceType { get; }
    public double DefPercentFixNum { get; }

    public GrantedAbilityFromEffect[] GrantedAbilities { get; }

    // Not in use.
    public GameplayEffect[]? PrematureExpirationEffect { get; }
    public GameplayEffect[]? RoutineExpirationEffectClasses { get; }

    public DamageType EffectDamageType { get; }

    /// <summary>A spec that still has to be initialised; applying it does that.</summary>
    public GameplayEffectSpec CreateSpec() => new(this);

    public GameplayEffectSpec CreateSpec(AbilitySystemComponent creator, AbilitySystemComponent owner, float level)
    {
        GameplayEffectSpec spec = CreateSpec();
        spec.Init(creator, owner, level);
        return spec;
    }

    public bool CanApplyTo(IAbilitySystemComponent target) => target.HasAllTags(TagContainer.ApplicationRequiredTags);

    public bool CanRunning(IAbilitySystemComponent target) => target.HasAllTags(TagContainer.OngoingRequiredTags);

    public bool IsImmune(IAbilitySystemComponent target) => target.HasAnyTags(TagContainer.ApplicationImmunityTags);

    /// <summary>Whether applications of both become one stack.</summary>
    public bool StackEqual(GameplayEffect effect) =>
        Stacking.stackingType != StackingType.None
        && effect.Stacking.stackingType != StackingType.None
        && !string.IsNullOrEmpty(Stacking.stackingCodeName)
        && !string.IsNullOrEmpty(effect.Stacking.stackingCodeName)
        && Stacking.stackingHashCode == effect.Stacking.stackingHashCode;

    private static T[] With<T>(T[] cues, T? more) where T : GameplayCue => more == null ? cues : [.. cues, more];
}
