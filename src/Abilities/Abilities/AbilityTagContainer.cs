namespace GAS.Runtime;

/// <summary>The tags of an ability.</summary>
public readonly struct AbilityTagContainer(
    GameplayTag[]? assetTags,
    GameplayTag[]? cancelAbilityTags,
    GameplayTag[]? blockAbilityTags,
    GameplayTag[]? activationOwnedTag,
    GameplayTag[]? activationRequiredTags,
    GameplayTag[]? activationBlockedTags)
{
    /// <summary>The tags that describe the ability; other abilities cancel or block it by these.</summary>
    public readonly GameplayTagSet AssetTag = new(assetTags);

    /// <summary>Activating this ability cancels the abilities that have any of these asset tags.</summary>
    public readonly GameplayTagSet CancelAbilitiesWithTags = new(cancelAbilityTags);

    /// <summary>While this ability is active, abilities with any of these asset tags can't be activated.</summary>
    public readonly GameplayTagSet BlockAbilitiesWithTags = new(blockAbilityTags);

    /// <summary>Granted to the owner while the ability is active.</summary>
    public readonly GameplayTagSet ActivationOwnedTag = new(activationOwnedTag);

    /// <summary>The owner must have all of these tags to activate the ability.</summary>
    public readonly GameplayTagSet ActivationRequiredTags = new(activationRequiredTags);

    /// <summary>The owner must have none of these tags to activate the ability.</summary>
    public readonly GameplayTagSet ActivationBlockedTags = new(activationBlockedTags);
}
