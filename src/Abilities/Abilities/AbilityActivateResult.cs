namespace GAS.Runtime;

/// <summary>Whether an ability may start, and if not, why.</summary>
public enum AbilityActivateResult
{
    Success = 0,
    FailHasActivated = 1,
    FailTagRequirement = 2,
    FailCost = 3,
    FailCooldown = 4,

    /// <summary>For abilities with rules of their own.</summary>
    FailOtherReason = 5,
}
