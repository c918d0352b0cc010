namespace GAS.Runtime;

/// <summary>Defines an infinite effect in code instead of in an asset.</summary>
public class InfiniteGameplayEffectData(string name, float period) : InstantGameplayEffectData(name)
{
    public float Period { get; } = period;
    public IGameplayEffectData? PeriodExecution { get; set; }
    public GameplayTag[] AssetTags { get; set; } = [];
    public GameplayTag[] GrantedTags { get; set; } = [];
    public GameplayTag[] OngoingRequiredTags { get; set; } = [];
    public GameplayCueInstant[] CueOnRemove { get; set; } = [];
    public GameplayCueInstant[] CueOnAdd { get; set; } = [];
    public GameplayCueInstant[] CueOnActivate { get; set; } = [];
    public GameplayCueInstant[] CueOnDeactivate { get; set; } = [];
    public GameplayCueDurational[] CueDurational { get; set; } = [];
    public ExecutionCalculation[] Executions { get; set; } = [];
    public GrantedAbilityConfig[] GrantedAbilities { get; set; } = [];
    public GameplayEffectStacking Stacking { get; set; } = GameplayEffectStacking.None;

    public override EffectsDurationPolicy GetDurationPolicy() => EffectsDurationPolicy.Infinite;
    public override float GetPeriod() => Period;
    public override IGameplayEffectData? GetPeriodExecution() => PeriodExecution;

    public override GameplayTag[] GetAssetTags() => AssetTags;
    public override GameplayTag[] GetGrantedTags() => GrantedTags;
    public override GameplayTag[] GetOngoingRequiredTags() => OngoingRequiredTags;

    public override GameplayCueInstant[] GetCueOnRemove() => CueOnRemove;
    public override GameplayCueInstant[] GetCueOnAdd() => CueOnAdd;
    public override GameplayCueInstant[] GetCueOnActivate() => CueOnActivate;
    public override GameplayCueInstant[] GetCueOnDeactivate() => CueOnDeactivate;
    public override GameplayCueDurational[] GetCueDurational() => CueDurational;

    public override ExecutionCalculation[] GetExecutions() => Executions;
    public override GrantedAbilityConfig[] GetGrantedAbilities() => GrantedAbilities;
    public override GameplayEffectStacking GetStacking() => Stacking;
}
