using GAS.General;

namespace GAS.Runtime;

/// <summary>The abilities of an entity, by name.</summary>
public class AbilityContainer(AbilitySystemComponent owner)
{
    private readonly Dictionary<string, AbilitySpec> abilities = [];

    /// <summary>Returns the container's own dictionary, not a copy.</summary>
    public Dictionary<string, AbilitySpec> AbilitySpecs() => abilities;

    public bool HasAbility(string abilityName) => abilities.ContainsKey(abilityName);

    public bool HasAbility(AbstractAbility ability) => HasAbility(ability.Name);

    public void Tick()
    {
        using var all = new ScratchCopy<AbilitySpec>(abilities.Values);
        foreach (AbilitySpec spec in all)
            Callbacks.Run(static spec => spec.Tick(), spec);
    }

    /// <summary>Adds the ability. Does nothing if the entity already has one with that name.</summary>
    public void GrantAbility(AbstractAbility ability) => GrantPermanently(ability);

    /// <summary>Removes the ability, ending it first if it is active.</summary>
    public void RemoveAbility(string abilityName)
    {
        if (abilities.TryGetValue(abilityName, out AbilitySpec? spec))
            Remove(spec);
    }

    public void RemoveAbility(AbstractAbility ability) => RemoveAbility(ability.Name);

    /// <summary>
    /// Activates an ability, then cancels every ability that matches its cancel tags, itself included. Returns false if the ability is unknown
    /// or can't be activated.
    /// </summary>
    public bool TryActivateAbility(string abilityName, params object[] args)
    {
        if (!abilities.TryGetValue(abilityName, out AbilitySpec? activated))
        {
            if (GASLog.IsLog)
                GASLog.Info($"<color=#55ffff>GASAbility_TryAct</color>  [{abilityName}] 【Source】={GASLog.NameOf(owner)}  <color=#ff0000>【失败】</color>：技能不存在");
            return false;
        }

        if (!activated.TryActivateAbility(args))
            return false;
        GameplayTagSet tags = activated.Ability.Tag.CancelAbilitiesWithTags;
        if (tags.Empty)
            return true;
        using var all = new ScratchCopy<AbilitySpec>(abilities.Values);
        foreach (AbilitySpec spec in all)
        {
            if (!spec.Ability.Tag.AssetTag.HasAnyTags(tags))
                continue;
            LogCancel(spec, "  被其他技能中断: [", abilityName, "]");
            Callbacks.Run(static spec => spec.TryCancelAbility(), spec);
        }

        return true;
    }

    public void EndAbility(string abilityName) => abilities.GetValueOrDefault(abilityName)?.TryEndAbility();

    public void CancelAbility(string abilityName) => abilities.GetValueOrDefault(abilityName)?.TryCancelAbility();

    public void CancelAllAbilities()
    {
        using var all = new ScratchCopy<AbilitySpec>(abilities.Values);
        foreach (AbilitySpec spec in all)
        {
            LogCancel(spec, "  by  中断全部技能");
            Callbacks.Run(static spec => spec.TryCancelAbility(), spec);
        }
    }

    /// <summary>Grants an ability that no effect can remove. Returns the entity's spec of that name, which may exist already.</summary>
    internal AbilitySpec GrantPermanently(AbstractAbility ability)
    {
        AbilitySpec spec = Grant(ability);
        spec.Grants++;
        return spec;
    }

    /// <summary>Adds the ability unless the entity has one with that name. The caller adds its claim to <see cref="AbilitySpec.Grants"/>.</summary>
    internal AbilitySpec Grant(AbstractAbility ability)
    {
        if (abilities.TryGetValue(ability.Name, out AbilitySpec? existing))
            return existing;
        AbilitySpec created = ability.CreateSpec(owner);
        // Creating it may have granted it already.
        abilities.TryAdd(ability.Name, created);
        return abilities[ability.Name];
    }

    /// <summary>Removes the ability before ending it, so that an end listener can't restart it but may grant another one of the same name.</summary>
    internal void Remove(AbilitySpec spec)
    {
        if (abilities.GetValueOrDefault(spec.Ability.Name) != spec)
            return;
        abilities.Remove(spec.Ability.Name);
        spec.Detach();
        spec.TryEndAbility();
        spec.Dispose();
    }

    internal void CancelAbilitiesByTag(GameplayTagSet tags)
    {
        using var all = new ScratchCopy<AbilitySpec>(abilities.Values);
        foreach (AbilitySpec spec in all)
        {
            if (spec.Ability.Tag.AssetTag.HasAnyTags(tags))
                Callbacks.Run(static spec => spec.TryCancelAbility(), spec);
        }
    }

    private void LogCancel(AbilitySpec spec, string reason, string by = "", string end = "")
    {
        if (GASLog.IsLog)
            GASLog.Info($"<color=#d24cff>GASAbility_TryCancel</color>  [{spec.Ability.Name}] 【Source】={GASLog.NameOf(owner)}{reason}{by}{end}");
    }
}
