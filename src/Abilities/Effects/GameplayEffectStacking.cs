namespace GAS.Runtime;

/// <summary>How an effect stacks.</summary>
public struct GameplayEffectStacking
{
    public static readonly GameplayEffectStacking None = new() { stackingCodeName = "" };

    /// <summary>Effects with the same code name share a stack. They are compared by <see cref="stackingHashCode"/>.</summary>
    public string stackingCodeName;
    public int stackingHashCode;
    public StackingType stackingType;

    /// <summary>The maximum stack count. With 0, every application after the first overflows.</summary>
    public int limitCount;
    public DurationRefreshPolicy durationRefreshPolicy;
    public PeriodResetPolicy periodResetPolicy;
    public ExpirationPolicy expirationPolicy;
    public EStackDurationHandlingPolicy durationHandlingPolicy;
    public bool denyOverflowApplication;
    public bool clearStackOnOverflow;

    /// <summary>Effects that the owner applies to itself when an application exceeds the stack limit.</summary>
    public GameplayEffect[]? overflowEffects;

    public void SetStackingCodeName(string? value)
    {
        stackingCodeName = value!;
        stackingHashCode = value == null ? 0 : TagHash.Of(value);
    }

    public void SetStackingHashCode(int value) => stackingHashCode = value;

    public void SetStackingType(StackingType value) => stackingType = value;

    public void SetLimitCount(int value) => limitCount = value;

    public void SetDurationRefreshPolicy(DurationRefreshPolicy value) => durationRefreshPolicy = value;

    public void SetPeriodResetPolicy(PeriodResetPolicy value) => periodResetPolicy = value;

    public void SetExpirationPolicy(ExpirationPolicy value) => expirationPolicy = value;

    public void SetDurationHandlingPolicy(EStackDurationHandlingPolicy value) => durationHandlingPolicy = value;

    public void SetDenyOverflowApplication(bool value) => denyOverflowApplication = value;

    public void SetClearStackOnOverflow(bool value) => clearStackOnOverflow = value;

    public void SetOverflowEffects(GameplayEffect[]? value) => overflowEffects = value;

    public void SetOverflowEffects(GameplayEffectAsset?[]? assets) =>
        overflowEffects = [.. (assets ?? []).Where(asset => asset != null).Select(asset => GameplayEffectCache.GetOrCreate(asset)!)];
}
