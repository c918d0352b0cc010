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
            spec.Tick();
    }

    /// <summary>Adds the ability. Does nothing if the entity already has one with that name.</summary>
    public void GrantAbility(AbstractAbility ability)
    {
        if (!HasAbility(ability))
            abilities.Add(ability.Name, ability.CreateSpec(owner));
    }

    /// <summary>Removes the ability, ending it first if it is active.</summary>
    public void RemoveAbility(string abilityName)
    {
        if (!abilities.TryGetValue(abilityName, out AbilitySpec? spec))
            return;
        spec.TryEndAbility();
        spec.Dispose();
        // An end listener may have granted a new ability under the same name.
        if (abilities.GetValueOrDefault(abilityName) == spec)
            abilities.Remove(abilityName);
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
            spec.TryCancelAbility();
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
            spec.TryCancelAbility();
        }
    }

    internal void CancelAbilitiesByTag(GameplayTagSet tags)
    {
        using var all = new ScratchCopy<AbilitySpec>(abilities.Values);
        foreach (AbilitySpec spec in all)
        {
            if (spec.Ability.Tag.AssetTag.HasAnyTags(tags))
                spec.TryCancelAbility();
        }
    }

    private void LogCancel(AbilitySpec spec, string reason, string by = "", string end = "")
    {
        if (GASLog.IsLog)
            GASLog.Info($"<color=#d24cff>GASAbility_TryCancel</color>  [{spec.Ability.Name}] 【Source】={GASLog.NameOf(owner)}{reason}{by}{end}");
    }
}
