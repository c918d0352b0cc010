namespace GAS.Runtime;

/// <summary>Creates an instant cue for the named visual-scripting graph, or returns null for no cue.</summary>
public delegate GameplayCueInstant? InstantGraphweave(string fCName);

/// <summary>Creates the cue for an instant effect's VFX settings, or returns null for no cue.</summary>
public delegate GameplayCueInstant? InstanceCueInstant(GameplayEffectVFX vfx);

/// <summary>Creates the cue for a durational or infinite effect's VFX settings, or returns null for no cue.</summary>
public delegate GameplayCueDurational? InstanceCueDurational(GameplayEffectVFX vfx);

/// <summary>
/// The immutable definition of a change to an entity: instant, timed or infinite. Each application is a <see cref="GameplayEffectSpec"/>.
/// </summary>
public class GameplayEffect
{
    // Set by the game. Only the constructor invokes them, so set them before creating effects.
    public static InstantGraphweave? InstantGraphweaveCallBack;
    public static InstanceCueInstant? InstanceCueInstantCallBack;
    public static InstanceCueDurational? InstanceCueDurationalCallBack;

    // Fields rather than properties, to avoid copying these large structs on every read.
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
        using var guard = new FeedbackGuard(GameplayEffectName);
        if (FeedbackGuard.IsStopped)
            throw new InvalidOperationException($"The effect \"{GameplayEffectName}\" contains itself as a period or overflow effect, or is part of an endless chain.");
        DurationPolicy = data.GetDurationPolicy();
        Duration = data.GetDuration();
        Period = data.GetPeriod();
        DurationFormulaId = data.GetDurationFormulaId();
        TagContainer = new GameplayEffectTagContainer(data);
        PeriodExecution = data.GetPeriodExecution() is { } execution ? new GameplayEffect(execution) : null;
        GrantedAbilities = [.. data.GetGrantedAbilities().Where(config => config.AbilityAsset != null).Select(config => new GrantedAbilityFromEffect(config))];
        Stacking = data.GetStacking();
        CueOnExecute = data.GetCueOnExecute() ?? [];
        CueOnRemove = data.GetCueOnRemove() ?? [];
        CueOnAdd = data.GetCueOnAdd() ?? [];
        CueOnActivate = data.GetCueOnActivate() ?? [];
        CueOnDeactivate = data.GetCueOnDeactivate() ?? [];
        CueDurational = data.GetCueDurational() ?? [];
        Modifiers = data.GetModifiers();
        Executions = data.GetExecutions();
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
            CueOnExecute = With(CueOnExecute, () => InstantGraphweaveCallBack?.Invoke(GraphweaveAssetName));
        if (Vfx.fxTemplate != null && DurationPolicy == EffectsDurationPolicy.Instant)
            CueOnExecute = With(CueOnExecute, () => InstanceCueInstantCallBack?.Invoke(Vfx));
        else if (Vfx.fxTemplate != null)
            CueDurational = With(CueDurational, () => InstanceCueDurationalCallBack?.Invoke(Vfx));
    }

    public string GameplayEffectName { get; }
    public EffectsDurationPolicy DurationPolicy { get; }

    /// <summary>The duration in seconds.</summary>
    public float Duration { get; }

    /// <summary>Seconds between runs of <see cref="PeriodExecution"/>; 0 if the effect isn't periodic.</summary>
    public float Period { get; }

    /// <summary>The effect that executes once per period.</summary>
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

    /// <summary>The full name of an attribute that must be below <see cref="CounterValue"/> on the target. Ignored if that value is 0.</summary>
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

    // Inputs to the game's damage formulas.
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

    // Never set or read by the ability system.
    public GameplayEffect[]? PrematureExpirationEffect { get; }
    public GameplayEffect[]? RoutineExpirationEffectClasses { get; }

    public DamageType EffectDamageType { get; }

    /// <summary>Creates an uninitialised spec; applying it initialises it.</summary>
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

    /// <summary>True if applications of the two effects share one stack.</summary>
    public bool StackEqual(GameplayEffect effect) =>
        Stacking.stackingType != StackingType.None
        && effect.Stacking.stackingType != StackingType.None
        && !string.IsNullOrEmpty(Stacking.stackingCodeName)
        && !string.IsNullOrEmpty(effect.Stacking.stackingCodeName)
        && Stacking.stackingHashCode == effect.Stacking.stackingHashCode;

    private static T[] With<T>(T[] cues, Func<T?> create) where T : GameplayCue
    {
        T[] all = cues;
        Callbacks.Run(() =>
        {
            if (create() is { } cue)
                all = [.. cues, cue];
        });
        return all;
    }
}
