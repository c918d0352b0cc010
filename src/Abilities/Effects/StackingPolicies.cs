namespace GAS.Runtime;

/// <summary>Whether applications of an effect become one with a count, for each source or for all together.</summary>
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

/// <summary>What becomes of the stack when its time is over.</summary>
public enum ExpirationPolicy
{
    ClearEntireStack = 0,
    RemoveSingleStackAndRefreshDuration = 1,
    RefreshDuration = 2,
}

/// <summary>What time remains after one more application.</summary>
public enum EStackDurationHandlingPolicy
{
    UseDefault = 0,
    UseMaxRemainingTime = 1,
    UseMinRemainingTime = 2,
    UseNewRemainingTime = 3,
}
