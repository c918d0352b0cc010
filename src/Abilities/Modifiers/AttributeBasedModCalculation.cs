namespace GAS.Runtime;

/// <summary>Computes attribute × k + b from an attribute of the effect's source or target. The modifier's own magnitude is ignored.</summary>
public class AttributeBasedModCalculation : ModifierMagnitudeCalculation
{
    public GEAttributeCaptureType captureType;
    public AttributeFrom attributeFromType;

    /// <summary>Whether to read the base or the current value. Applies only to Track; snapshots always hold current values.</summary>
    public GEAttributeCalcType attributeCalcType;

    /// <summary>The full name, "Set.Attribute". The set name and short name fields hold its parts.</summary>
    public string attributeName = "";
    public string attributeSetName = "";
    public string attributeShortName = "";
    public float k = 1;
    public float b;

    public enum GEAttributeCaptureType
    {
        /// <summary>Uses the value from when the effect was applied.</summary>
        SnapShot = 0,
        /// <summary>Uses the live value and recomputes when it changes.</summary>
        Track = 1,
    }

    public enum AttributeFrom
    {
        Source = 0,
        Target = 1,
    }

    public enum GEAttributeCalcType
    {
        Base = 0,
        Current = 1,
    }

    public override float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier)
    {
        if (captureType == GEAttributeCaptureType.SnapShot)
            return k * (attributeFromType == AttributeFrom.Target ? spec.SnapshotTargetAttributes : spec.SnapshotSourceAttributes)[attributeName] + b;
        if (GetAttributeOwner(spec)?.AttributeSetContainer.Find(attributeSetName, attributeShortName) is not { } attribute)
            return k + b;
        return k * (attributeCalcType == GEAttributeCalcType.Current ? attribute.CurrentValue : attribute.BaseValue) + b;
    }

    /// <summary>Updates the set name and short name after <see cref="attributeName"/> has changed.</summary>
    public void OnAttributeNameChanged()
    {
        AttributePath? path = AttributePath.Of(attributeName);
        attributeSetName = path?.Set ?? "";
        attributeShortName = path?.Attribute ?? "";
    }

    /// <summary>Returns the entity whose attribute is read: the effect's source or its owner.</summary>
    internal AbilitySystemComponent? GetAttributeOwner(GameplayEffectSpec spec) => attributeFromType == AttributeFrom.Target ? spec.Owner : spec.Source;

    /// <summary>Fills in the set name and short name if the content gives only the full name.</summary>
    protected override void OnLoaded()
    {
        if (attributeSetName.Length == 0)
            OnAttributeNameChanged();
    }
}
