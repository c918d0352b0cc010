namespace GAS.Runtime;

/// <summary>An ability as authors write it.</summary>
public abstract class AbilityAsset : DataObject
{
    public string Description = "";

    /// <summary>Entities hold their abilities by this name.</summary>
    public string UniqueName = "";
    public GameplayEffectAsset? Cost;

    /// <summary>It blocks the ability through the tags that it grants.</summary>
    public GameplayEffectAsset? Cooldown;

    /// <summary>In seconds, whatever the cooldown effect says.</summary>
    public float CooldownTime;

    /// <summary>Whether cost and cooldown begin with the ability; otherwise it sees to them itself.</summary>
    public bool DoCostImmediately = true;

    public GameplayTag[] AssetTags = [];
    public GameplayTag[] CancelAbilityTags = [];
    public GameplayTag[] BlockAbilityTags = [];
    public GameplayTag[] ActivationOwnedTags = [];
    public GameplayTag[] ActivationRequiredTags = [];
    public GameplayTag[] ActivationBlockedTags = [];

    // For the game.
    public int priority;
    public bool Show;
    public AbilitySkillType skillType;
    public float attackDistance;

    public string? InstanceAbilityClassFullName => AbilityType()?.FullName;

    /// <summary>The class of the ability, which is made with this asset.</summary>
    public abstract Type? AbilityType();
}
