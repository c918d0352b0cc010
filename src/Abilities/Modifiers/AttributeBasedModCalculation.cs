namespace GAS.Runtime;

/// <summary>attribute × k + b, with an attribute of the effect's source or target. The modifier's own magnitude plays no part.</summary>
public class AttributeBasedModCalculation : ModifierMagnitudeCalculation
{
    public GEAttributeCaptureType captureType;
    public AttributeFrom attributeFromType;

    /// <summary>Counts only while tracking: a snapshot holds current values.</summary>
    public GEAttributeCalcType attributeCalcType;

    /// <summary>"Set.Attribute"; the next two are its parts.</summary>
    public string attributeName = "";
    public string attributeSetName = "";
    public string attributeShortName = "";
    public float k = 1;
    public float b;

    public enum GEAttributeCaptureType
    {
        /// <summary>The value when the effect was applied.</summary>
        SnapShot = 0,
        /// <summary>The living value.</summary>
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
        AbilitySystemComponent? carrier = ReadsFrom(spec);
        float? value = attributeCalcType == GEAttributeCalcType.Current
            ? carrier?.GetAttributeCurrentValue(attributeSetName, attributeShortName)
            : carrier?.GetAttributeBaseValue(attributeSetName, attributeShortName);
        return k * (value ?? 1) + b;
    }

    /// <summary>For tools, after a new <see cref="attributeName"/>.</summary>
    public void OnAttributeNameChanged()
    {
        AttributePath? path = AttributePath.Of(attributeName);
        attributeSetName = path?.Set ?? "";
        attributeShortName = path?.Attribute ?? "";
    }

    /// <summary>Whose attribute it is.</summary>
    internal AbilitySystemComponent? ReadsFrom(GameplayEffectSpec spec) => attributeFromType == AttributeFrom.Target ? spec.Owner : spec.Source;

    /// <summary>Content may leave the parts of the name out.</summary>
    protected override void OnLoaded()
    {
        if (attributeSetName.Length == 0)
            OnAttributeNameChanged();
    }
}
