namespace GAS.Runtime;

/// <summary>The tags of an effect.</summary>
public readonly struct GameplayEffectTagContainer(IGameplayEffectData data)
{
    /// <summary>What the effect is; it is found by them for removal.</summary>
    public readonly GameplayTagSet AssetTags = new(data.GetAssetTags());

    /// <summary>Its owner carries them while it is active.</summary>
    public readonly GameplayTagSet GrantedTags = new(data.GetGrantedTags());

    /// <summary>Effects with any of these are removed when it executes or becomes active.</summary>
    public readonly GameplayTagSet RemoveGameplayEffectsWithTags = new(data.GetRemoveGameplayEffectsWithTags());

    /// <summary>The target must carry all of them to receive it.</summary>
    public readonly GameplayTagSet ApplicationRequiredTags = new(data.GetApplicationRequiredTags());

    /// <summary>A target that carries any of them is immune.</summary>
    public readonly GameplayTagSet ApplicationImmunityTags = new(data.GetApplicationImmunityTags());

    /// <summary>The owner must carry all of them for it to be active.</summary>
    public readonly GameplayTagSet OngoingRequiredTags = new(data.GetOngoingRequiredTags());

    public static GameplayEffectTagContainer CreateEmpty() => default;
}
