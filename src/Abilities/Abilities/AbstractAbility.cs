namespace GAS.Runtime;

/// <summary>
/// The part of an ability that can be shared between entities; per-entity state is in <see cref="AbilitySpec"/>. Subclasses need a public
/// constructor that takes the asset as its only argument.
/// </summary>
public abstract class AbstractAbility
{
    protected AbstractAbility(AbilityAsset abilityAsset)
    {
        DataReference = abilityAsset;
        Name = abilityAsset.UniqueName;
        Tag = new AbilityTagContainer(
            abilityAsset.AssetTags,
            abilityAsset.CancelAbilityTags,
            abilityAsset.BlockAbilityTags,
            abilityAsset.ActivationOwnedTags,
            abilityAsset.ActivationRequiredTags,
            abilityAsset.ActivationBlockedTags);
        Cooldown = abilityAsset.Cooldown == null ? null : GameplayEffectCache.GetOrCreate(abilityAsset.Cooldown);
        Cost = abilityAsset.Cost == null ? null : GameplayEffectCache.GetOrCreate(abilityAsset.Cost);
        CooldownTime = abilityAsset.CooldownTime;
        DoCostImmediately = abilityAsset.DoCostImmediately;
        Priority = abilityAsset.priority;
        Show = abilityAsset.Show;
        SkillType = abilityAsset.skillType;
        AtkDistance = abilityAsset.attackDistance;
    }

    public string Name { get; }
    public AbilityAsset DataReference { get; }
    public AbilityTagContainer Tag { get; protected set; }
    public GameplayEffect? Cooldown { get; protected set; }
    public float CooldownTime { get; set; }
    public GameplayEffect? Cost { get; protected set; }
    public bool DoCostImmediately { get; protected set; }

    public int Priority { get; set; }
    public bool Show { get; set; }
    public AbilitySkillType SkillType { get; set; }
    public float AtkDistance { get; set; }

    /// <summary>Creates the per-entity instance of this ability.</summary>
    public abstract AbilitySpec CreateSpec(AbilitySystemComponent owner);

    /// <summary>Replaces the cooldown effect. Ignored unless the effect's policy is Duration.</summary>
    public void SetCooldown(GameplayEffect coolDown)
    {
        if (coolDown.DurationPolicy == EffectsDurationPolicy.Duration)
            Cooldown = coolDown;
    }

    /// <summary>Replaces the cost effect. Ignored unless the effect is instant.</summary>
    public void SetCost(GameplayEffect cost)
    {
        if (cost.DurationPolicy == EffectsDurationPolicy.Instant)
            Cost = cost;
    }
}

/// <summary>An ability with typed access to its asset.</summary>
public abstract class AbstractAbility<T>(AbilityAsset abilityAsset) : AbstractAbility(abilityAsset) where T : AbilityAsset
{
    /// <summary>The ability's asset, or null if it is not a <typeparamref name="T"/>.</summary>
    public T? AbilityAsset => DataReference as T;
}
