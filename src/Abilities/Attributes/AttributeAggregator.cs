namespace GAS.Runtime;

/// <summary>
/// Computes an attribute's current value from its base value and the modifiers of the owner's active effects. It recomputes from scratch
/// after each change, so an effect that ends leaves no residue.
/// </summary>
public class AttributeAggregator(AttributeBase processedAttribute, AbilitySystemComponent owner)
{
    private readonly List<Entry> modifiers = [];

    internal void Enable()
    {
        processedAttribute.Aggregator = this;
        // The current value may still include modifiers of the last life, or lack what the entity received while it was off.
        EffectsChanged();
    }

    internal void Disable()
    {
        processedAttribute.Aggregator = null;
        // Otherwise entities in a pool would keep each other and their old effects from being collected.
        DropModifiers();
    }

    /// <summary>Collects the modifiers of the owner's active effects again and recomputes the value.</summary>
    internal void EffectsChanged()
    {
        if (processedAttribute.Aggregator == null)
            return;
        DropModifiers();
        if (owner.IsReplay)
            return;
        foreach (GameplayEffectSpec spec in owner.GameplayEffectContainer.GameplayEffects())
        {
            if (!spec.IsActive)
                continue;
            foreach (ref readonly GameplayEffectModifier modifier in spec.Modifiers.AsSpan())
            {
                if (modifier.AttributeName != processedAttribute.Name)
                    continue;
                AttributeBase? tracked = Tracked(spec, modifier);
                tracked?.RegisterPostCurrentValueChange(TrackedValueChanged);
                modifiers.Add(new Entry(spec, modifier, tracked));
            }
        }

        Recompute();
    }

    internal void BaseValueChanged()
    {
        if (!owner.IsReplay)
            Recompute();
    }

    private static AttributeBase? Tracked(GameplayEffectSpec spec, in GameplayEffectModifier modifier)
    {
        if (modifier.MMC is not AttributeBasedModCalculation { captureType: AttributeBasedModCalculation.GEAttributeCaptureType.Track } calculation)
            return null;
        AbilitySystemComponent? carrier = calculation.GetAttributeOwner(spec);
        return carrier.OrNull()?.AttributeSetContainer.Find(calculation.attributeSetName, calculation.attributeShortName);
    }

    private void DropModifiers()
    {
        foreach (Entry entry in modifiers)
            entry.Tracked?.UnregisterPostCurrentValueChange(TrackedValueChanged);
        modifiers.Clear();
    }

    private void TrackedValueChanged(AttributeBase attribute, float oldValue, float newValue)
    {
        foreach (Entry entry in modifiers)
        {
            if (entry.Tracked != attribute)
                continue;
            using var guard = new FeedbackGuard(entry.Spec.GameplayEffect.GameplayEffectName);
            if (FeedbackGuard.IsStopped)
                return;
            Recompute();
            // Attributes that depend on each other usually settle. Otherwise their growth must not stay.
            if (FeedbackGuard.IsStopped)
                processedAttribute.SetCurrentValue(processedAttribute.BaseValue);
            return;
        }
    }

    private void Recompute() => processedAttribute.SetCurrentValue(processedAttribute.CalculateMode switch
    {
        CalculateMode.Stacking => Stack(),
        CalculateMode.MinValueOnly => SelectOverride(float.MaxValue, Math.Min),
        CalculateMode.MaxValueOnly => SelectOverride(float.MinValue, Math.Max),
        _ => throw new ArgumentOutOfRangeException(nameof(CalculateMode), processedAttribute.CalculateMode, null),
    });

    private float Stack()
    {
        float value = processedAttribute.BaseValue;
        foreach (Entry entry in modifiers)
        {
            float magnitude = entry.Modifier.CalculateMagnitude(entry.Spec, entry.Modifier.ModiferMagnitude);
            ThrowIfUnsupported(entry.Modifier.Operation);
            value = entry.Modifier.Operation.Apply(value, magnitude);
        }

        return value;
    }

    /// <summary>Returns the minimum or maximum of the override magnitudes, or the base value if there are no modifiers.</summary>
    private float SelectOverride(float start, Func<float, float, float> select)
    {
        if (modifiers.Count == 0)
            return processedAttribute.BaseValue;
        float value = start;
        foreach (Entry entry in modifiers)
        {
            ThrowIfUnsupported(entry.Modifier.Operation);
            if (entry.Modifier.Operation != GEOperation.Override)
                throw new InvalidOperationException($"{processedAttribute.CalculateMode} mode only support override operation.");
            value = select(value, entry.Modifier.CalculateMagnitude(entry.Spec, entry.Modifier.ModiferMagnitude));
        }

        return value;
    }

    private void ThrowIfUnsupported(GEOperation operation)
    {
        if (!processedAttribute.IsSupportOperation(operation))
            throw new InvalidOperationException("Unsupported operation.");
    }

    /// <summary>A modifier of an active effect, and the source or target attribute that its magnitude tracks, if any.</summary>
    private readonly struct Entry(GameplayEffectSpec spec, GameplayEffectModifier modifier, AttributeBase? tracked)
    {
        public readonly GameplayEffectSpec Spec = spec;
        public readonly GameplayEffectModifier Modifier = modifier;
        public readonly AttributeBase? Tracked = tracked;
    }
}
