namespace GAS.Runtime;

/// <summary>Whether an ability can be activated, and if not, why.</summary>
public enum AbilityActivateResult
{
    Success = 0,
    FailHasActivated = 1,
    FailTagRequirement = 2,
    FailCost = 3,
    FailCooldown = 4,

    /// <summary>For specs that override <see cref="AbilitySpec.CanActivate"/> with their own checks.</summary>
    FailOtherReason = 5,
}
