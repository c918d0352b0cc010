namespace GAS.Runtime;

/// <summary>How an effect stacks.</summary>
public struct GameplayEffectStacking
{
    public static readonly GameplayEffectStacking None = new() { stackingCodeName = "" };

    /// <summary>Effects of one name stack with one another; they are compared by its hash.</summary>
    public string stackingCodeName;
    public int stackingHashCode;
    public StackingType stackingType;

    /// <summary>The largest count. At 0 every further application overflows.</summary>
    public int limitCount;
    public DurationRefreshPolicy durationRefreshPolicy;
    public PeriodResetPolicy periodResetPolicy;
    public ExpirationPolicy expirationPolicy;
    public EStackDurationHandlingPolicy durationHandlingPolicy;
    public bool denyOverflowApplication;
    public bool clearStackOnOverflow;

    /// <summary>The owner applies them to itself when an application overflows.</summary>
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
