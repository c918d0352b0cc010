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
    /// <summary>What the ability is.</summary>
    public readonly GameplayTagSet AssetTag = new(assetTags);

    /// <summary>When it starts, abilities that are any of these are cancelled.</summary>
    public readonly GameplayTagSet CancelAbilitiesWithTags = new(cancelAbilityTags);

    /// <summary>While it is active, abilities that are any of these can't start.</summary>
    public readonly GameplayTagSet BlockAbilitiesWithTags = new(blockAbilityTags);

    /// <summary>The owner carries them while it is active.</summary>
    public readonly GameplayTagSet ActivationOwnedTag = new(activationOwnedTag);

    /// <summary>To start it, the owner must carry all of these…</summary>
    public readonly GameplayTagSet ActivationRequiredTags = new(activationRequiredTags);

    /// <summary>… and none of these.</summary>
    public readonly GameplayTagSet ActivationBlockedTags = new(activationBlockedTags);
}
