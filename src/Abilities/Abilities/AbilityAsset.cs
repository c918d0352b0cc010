namespace GAS.Runtime;

/// <summary>The authored definition of an ability.</summary>
public abstract class AbilityAsset : DataObject
{
    public string Description = "";

    /// <summary>The key under which an entity stores and activates the ability.</summary>
    public string UniqueName = "";
    public GameplayEffectAsset? Cost;

    /// <summary>
    /// The cooldown effect. The ability can't be activated while an active effect grants one of this effect's granted tags. Without one, or with another policy
    /// than Duration, there is no cooldown.
    /// </summary>
    public GameplayEffectAsset? Cooldown;

    /// <summary>Cooldown length in seconds; overrides the duration of the <see cref="Cooldown"/> effect.</summary>
    public float CooldownTime;

    /// <summary>If true, activation applies cost and cooldown; otherwise the ability must call <see cref="AbilitySpec.DoCost"/> itself.</summary>
    public bool DoCostImmediately = true;

    public GameplayTag[] AssetTags = [];
    public GameplayTag[] CancelAbilityTags = [];
    public GameplayTag[] BlockAbilityTags = [];
    public GameplayTag[] ActivationOwnedTags = [];
    public GameplayTag[] ActivationRequiredTags = [];
    public GameplayTag[] ActivationBlockedTags = [];

    // Only game code interprets these four.
    public int priority;
    public bool Show;
    public AbilitySkillType skillType;
    public float attackDistance;

    public string? InstanceAbilityClassFullName => AbilityType()?.FullName;

    /// <summary>The ability class to instantiate. It needs a public constructor that takes this asset.</summary>
    public abstract Type? AbilityType();
}
