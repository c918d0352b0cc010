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
        Apply(spec.GameplayEffect.SourceThanExecution, spec.Source, spec.Source);
        Apply(spec.GameplayEffect.OwnerThanExecution, spec.Source, spec.Owner);
        Grant(spec.GameplayEffect.SourceThanAbility, spec.Source);
        Grant(spec.GameplayEffect.OwnerThanAbility, spec.Owner);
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
            // The triggering effect may have killed the entity and returned it to its pool; it would be reused with the follow-ups.
            if (!target.IsDisabled)
                source.ApplyGameplayEffectTo(GameplayEffectCache.GetOrCreate(asset), target);
        }
    }

    private static void Grant(AbilityAsset[] assets, AbilitySystemComponent to)
    {
        foreach (AbilityAsset asset in assets)
        {
            if (to.IsDisabled || AbilityFactory.Create(asset) is not { } ability)
                continue;
            to.GrantAbility(ability);
            to.TryActivateAbility(ability.Name);
        }
    }
}
