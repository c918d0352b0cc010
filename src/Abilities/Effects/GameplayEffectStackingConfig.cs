namespace GAS.Runtime;

/// <summary>The authored form of <see cref="GameplayEffectStacking"/>.</summary>
[Stored]
public class GameplayEffectStackingConfig
{
    public const int LABEL_WIDTH = 100;

    public StackingType stackingType;

    /// <summary>Effects with the same code name share a stack. Without one, each application stands alone.</summary>
    public string stackingCodeName = "";

    /// <summary>The maximum stack count. With 0, every application after the first overflows.</summary>
    public int limitCount;
    public DurationRefreshPolicy durationRefreshPolicy;
    public EStackDurationHandlingPolicy stackDurationHandlingPolicy;
    public PeriodResetPolicy periodResetPolicy;
    public ExpirationPolicy expirationPolicy;
    public bool denyOverflowApplication;
    public bool clearStackOnOverflow;
    public GameplayEffectAsset[] overflowEffects = [];

    public GameplayEffectStacking ToRuntimeData()
    {
        var stacking = new GameplayEffectStacking
        {
            stackingType = stackingType,
            limitCount = limitCount,
            durationRefreshPolicy = durationRefreshPolicy,
            periodResetPolicy = periodResetPolicy,
            expirationPolicy = expirationPolicy,
            durationHandlingPolicy = stackDurationHandlingPolicy,
            denyOverflowApplication = denyOverflowApplication,
            clearStackOnOverflow = clearStackOnOverflow,
        };
        stacking.SetStackingCodeName(stackingCodeName);
        stacking.SetOverflowEffects(overflowEffects);
        return stacking;
    }

    // Authoring tools use these to decide which fields to show.
    public bool IsNoStacking() => stackingType == StackingType.None;

    public bool IsNeverRefreshDuration() => IsNoStacking() || durationRefreshPolicy == DurationRefreshPolicy.NeverRefresh;

    public bool IsDenyOverflowApplication() => !IsNoStacking() && denyOverflowApplication;
}
