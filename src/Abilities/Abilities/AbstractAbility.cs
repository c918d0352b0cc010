namespace GAS.Runtime;

/// <summary>An ability as everybody shares it who has it. Derived classes are made with their asset as the only argument.</summary>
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

    /// <summary>The ability in the hands of one entity.</summary>
    public abstract AbilitySpec CreateSpec(AbilitySystemComponent owner);

    /// <summary>Takes only an effect with a duration.</summary>
    public void SetCooldown(GameplayEffect coolDown)
    {
        if (coolDown.DurationPolicy == EffectsDurationPolicy.Duration)
            Cooldown = coolDown;
    }

    /// <summary>Takes only an instant effect.</summary>
    public void SetCost(GameplayEffect cost)
    {
        if (cost.DurationPolicy == EffectsDurationPolicy.Instant)
            Cost = cost;
    }
}

/// <summary>An ability with assets of one class.</summary>
public abstract class AbstractAbility<T>(AbilityAsset abilityAsset) : AbstractAbility(abilityAsset) where T : AbilityAsset
{
    /// <summary>Null when its asset is of another class.</summary>
    public T? AbilityAsset => DataReference as T;
}
