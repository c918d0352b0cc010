using System.Runtime.InteropServices;

namespace GAS.Runtime;

/// <summary>
/// Computes an attribute's current value from its base value and the modifiers of the owner's active effects. It recomputes from scratch
/// after each change, so an effect that ends leaves no residue.
/// </summary>
public class AttributeAggregator(AttributeBase processedAttribute, AbilitySystemComponent owner)
{
    private readonly List<Entry> modifiers = [];
    // The base value that the current value was last computed from.
    private float lastBaseValue = processedAttribute.BaseValue;

    /// <summary>Subscribes to changes without recomputing: effects that the owner already has count only after its effects next change.</summary>
    internal void Listen()
    {
        Disable();
        processedAttribute.RegisterPostBaseValueChange(BaseValueChanged);
        owner.GameplayEffectContainer.RegisterOnGameplayEffectContainerIsDirty(RefreshModifierCache);
    }

    internal void Enable()
    {
        Listen();
        // A pooled entity may have stale modifiers from its last use, or effects and base values that it received while disabled.
        if (modifiers.Count > 0 || owner.GameplayEffectContainer.GameplayEffects().Count > 0 || !Numbers.Near(lastBaseValue, processedAttribute.BaseValue))
            RefreshModifierCache();
    }

    internal void Disable()
    {
        processedAttribute.UnregisterPostBaseValueChange(BaseValueChanged);
        owner.GameplayEffectContainer.UnregisterOnGameplayEffectContainerIsDirty(RefreshModifierCache);
        // Otherwise the tracked attributes of another entity would keep this one from being collected.
        StopTracking();
    }

    private void RefreshModifierCache()
    {
        StopTracking();
        modifiers.Clear();
        if (owner.IsReplay)
            return;
        foreach (GameplayEffectSpec spec in owner.GameplayEffectContainer.GameplayEffects())
        {
            if (!spec.IsActive)
                continue;
            foreach (ref readonly GameplayEffectModifier modifier in spec.Modifiers.AsSpan())
            {
                if (modifier.AttributeName == processedAttribute.Name)
                    modifiers.Add(new Entry(spec, modifier, Track(spec, modifier)));
            }
        }

        Recompute();
    }

    private AttributeBase? Track(GameplayEffectSpec spec, in GameplayEffectModifier modifier)
    {
        if (modifier.MMC is not AttributeBasedModCalculation { captureType: AttributeBasedModCalculation.GEAttributeCaptureType.Track } calculation)
            return null;
        AbilitySystemComponent? carrier = calculation.GetAttributeOwner(spec);
        AttributeBase? tracked = carrier == null ? null : carrier.AttributeSetContainer.Find(calculation.attributeSetName, calculation.attributeShortName);
        tracked?.RegisterPostCurrentValueChange(TrackedValueChanged);
        return tracked;
    }

    private void StopTracking()
    {
        foreach (ref Entry entry in CollectionsMarshal.AsSpan(modifiers))
        {
            entry.Tracked?.UnregisterPostCurrentValueChange(TrackedValueChanged);
            entry.Tracked = null;
        }
    }

    private void BaseValueChanged(AttributeBase attribute, float oldValue, float newValue)
    {
        if (!Numbers.Near(oldValue, newValue) && !owner.IsReplay)
            Recompute();
    }

    private void TrackedValueChanged(AttributeBase attribute, float oldValue, float newValue)
    {
        foreach (ref readonly Entry entry in CollectionsMarshal.AsSpan(modifiers))
        {
            if (entry.Tracked != attribute)
                continue;
            Recompute();
            return;
        }
    }

    private void Recompute()
    {
        lastBaseValue = processedAttribute.BaseValue;
        processedAttribute.SetCurrentValue(processedAttribute.CalculateMode switch
        {
            CalculateMode.Stacking => Stack(),
            CalculateMode.MinValueOnly => SelectOverride(float.MaxValue, Math.Min),
            CalculateMode.MaxValueOnly => SelectOverride(float.MinValue, Math.Max),
            _ => throw new ArgumentOutOfRangeException(nameof(CalculateMode), processedAttribute.CalculateMode, null),
        });
    }

    private float Stack()
    {
        float value = processedAttribute.BaseValue;
        foreach (ref readonly Entry entry in CollectionsMarshal.AsSpan(modifiers))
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
        foreach (ref readonly Entry entry in CollectionsMarshal.AsSpan(modifiers))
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
    private struct Entry(GameplayEffectSpec spec, GameplayEffectModifier modifier, AttributeBase? tracked)
    {
        public readonly GameplayEffectSpec Spec = spec;
        public readonly GameplayEffectModifier Modifier = modifier;
        public AttributeBase? Tracked = tracked;
    }
}
