namespace GAS.Runtime;

/// <summary>
/// An effect's attribute trigger: after the effect executes, compares an attribute of its owner (or the ratio of two) with a threshold, and
/// applies follow-up effects and abilities if the comparison holds.
/// </summary>
internal static class AttributeThreshold
{
    public static bool IsCrossed(GameplayEffectSpec spec)
    {
        GameplayEffect effect = spec.GameplayEffect;
        float? compared = effect.TriggerCompareType switch
        {
            AttributeTriggerCompareType.Value => spec.Owner.GetAttributeCurrentValue(effect.TriggerAttributeName),
            AttributeTriggerCompareType.Percent when effect.TriggerAttributeName != null => Ratio(spec.Owner, effect),
            _ => null,
        };
        return effect.than switch
        {
            GETAttributeTriggerthan.GreaterThan => compared > effect.thanValue,
            GETAttributeTriggerthan.GreaterEqualThan => compared >= effect.thanValue,
            GETAttributeTriggerthan.LessThan => compared < effect.thanValue,
            GETAttributeTriggerthan.LessEqualThan => compared <= effect.thanValue,
            _ => false,
        };
    }

    public static void ApplyFollowUps(GameplayEffectSpec spec)
    {
        GameplayEffect effect = spec.GameplayEffect;
        Apply(effect.SourceThanExecution, spec.Source, spec.Source);
        Apply(effect.OwnerThanExecution, spec.Source, spec.Owner);
        Grant(effect.SourceThanAbility, spec.Source);
        Grant(effect.OwnerThanAbility, spec.Owner);
    }

    private static float? Ratio(AbilitySystemComponent owner, GameplayEffect effect)
    {
        float? denominator = owner.GetAttributeCurrentValue(effect.TriggerPercentAttributeName);
        if (denominator != 0)
            return owner.GetAttributeCurrentValue(effect.TriggerAttributeName) / denominator;
        Log.Error($"【GAS】GameplayEffect  【{effect.GameplayEffectName}】用作对比的属性【{effect.TriggerPercentAttributeName} 】=0，无法作为百分比分母");
        return null;
    }

    private static void Apply(GameplayEffectAsset[] assets, AbilitySystemComponent source, AbilitySystemComponent target)
    {
        foreach (GameplayEffectAsset asset in assets)
        {
            if (IsAlive(target))
                source.ApplyGameplayEffectTo(GameplayEffectCache.GetOrCreate(asset), target);
        }
    }

    private static void Grant(AbilityAsset[] assets, AbilitySystemComponent to)
    {
        foreach (AbilityAsset asset in assets)
        {
            if (!IsAlive(to) || AbilityFactory.Create(asset) is not { } ability)
                continue;
            to.GrantAbility(ability);
            to.TryActivateAbility(ability.Name);
        }
    }

    /// <summary>False for an entity that the effect has killed, or for a source that has died since: it may lie in its pool.</summary>
    private static bool IsAlive(AbilitySystemComponent entity) => entity != null && !entity.IsDisabled;
}
