namespace GAS.Runtime;

/// <summary>Whether repeated applications of an effect merge into a stack: one per source, or one for all sources.</summary>
public enum StackingType
{
    None = 0,
    AggregateBySource = 1,
    AggregateByTarget = 2,
}

public enum DurationRefreshPolicy
{
    NeverRefresh = 0,
    RefreshOnSuccessfulApplication = 1,
}

public enum PeriodResetPolicy
{
    NeverRefresh = 0,
    ResetOnSuccessfulApplication = 1,
}

/// <summary>What happens to a stack when its duration runs out.</summary>
public enum ExpirationPolicy
{
    ClearEntireStack = 0,
    RemoveSingleStackAndRefreshDuration = 1,
    RefreshDuration = 2,
}

/// <summary>How another application changes a stack's remaining time.</summary>
public enum EStackDurationHandlingPolicy
{
    UseDefault = 0,
    UseMaxRemainingTime = 1,
    UseMinRemainingTime = 2,
    UseNewRemainingTime = 3,
}
