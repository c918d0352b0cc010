namespace GAS.Runtime;

/// <summary>The tags of an effect.</summary>
public readonly struct GameplayEffectTagContainer(IGameplayEffectData data)
{
    /// <summary>The tags that describe the effect; removal by tag matches against them.</summary>
    public readonly GameplayTagSet AssetTags = new(data.GetAssetTags());

    /// <summary>Granted to the owner while the effect is active.</summary>
    public readonly GameplayTagSet GrantedTags = new(data.GetGrantedTags());

    /// <summary>When this effect executes or activates, it removes the owner's effects that have or grant any of these tags.</summary>
    public readonly GameplayTagSet RemoveGameplayEffectsWithTags = new(data.GetRemoveGameplayEffectsWithTags());

    /// <summary>The target must have all of these tags to receive the effect.</summary>
    public readonly GameplayTagSet ApplicationRequiredTags = new(data.GetApplicationRequiredTags());

    /// <summary>A target with any of these tags is immune to the effect.</summary>
    public readonly GameplayTagSet ApplicationImmunityTags = new(data.GetApplicationImmunityTags());

    /// <summary>The effect is active only while the owner has all of these tags.</summary>
    public readonly GameplayTagSet OngoingRequiredTags = new(data.GetOngoingRequiredTags());

    public static GameplayEffectTagContainer CreateEmpty() => default;
}
