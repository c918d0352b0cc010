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

    /// <summary>
    /// Applies the effects and abilities that the effect triggers. Skips an entity that the effect has killed, because its pool may have reused it
    /// already.
    /// </summary>
    public static void ApplyFollowUps(GameplayEffect effect, EntityLife source, EntityLife owner)
    {
        Apply(effect.SourceThanExecution, source, source);
        Apply(effect.OwnerThanExecution, source, owner);
        Grant(effect.SourceThanAbility, source);
        Grant(effect.OwnerThanAbility, owner);
    }

    private static float? Ratio(AbilitySystemComponent owner, GameplayEffect effect)
    {
        float? denominator = owner.GetAttributeCurrentValue(effect.TriggerPercentAttributeName);
        if (denominator != 0)
            return owner.GetAttributeCurrentValue(effect.TriggerAttributeName) / denominator;
        Log.Error($"【GAS】GameplayEffect  【{effect.GameplayEffectName}】用作对比的属性【{effect.TriggerPercentAttributeName} 】=0，无法作为百分比分母");
        return null;
    }

    private static void Apply(GameplayEffectAsset[] assets, EntityLife source, EntityLife target)
    {
        foreach (GameplayEffectAsset asset in assets)
        {
            if (!target.IsOver)
            {
                Callbacks.Run(static call => call.source.ApplyGameplayEffectTo(GameplayEffectCache.GetOrCreate(call.asset), call.target),
                    (source: source.Entity, target: target.Entity, asset));
            }
        }
    }

    private static void Grant(AbilityAsset[] assets, EntityLife to)
    {
        foreach (AbilityAsset asset in assets)
        {
            if (to.IsOver)
                return;
            Callbacks.Run(static call =>
            {
                if (AbilityFactory.Create(call.asset) is not { } ability)
                    return;
                call.Entity.GrantAbility(ability);
                call.Entity.TryActivateAbility(ability.Name);
            }, (to.Entity, asset));
        }
    }
}
