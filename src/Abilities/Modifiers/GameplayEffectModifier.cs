namespace GAS.Runtime;

/// <summary>
/// What an effect does to one attribute. All specs of an effect share its array of modifiers: to change one, change a copy and
/// give that to the spec.
/// </summary>
[Stored]
public struct GameplayEffectModifier
{
    public const int LABEL_WIDTH = 70;

    /// <summary>"Set.Attribute"; the next two are its parts.</summary>
    public string AttributeName;
    public string AttributeSetName;
    public string AttributeShortName;
    public float ModiferMagnitude;
    public GEOperation Operation;

    /// <summary>Makes the final magnitude; without one it is <see cref="ModiferMagnitude"/>.</summary>
    public ModifierMagnitudeCalculation? MMC;

    public GameplayEffectModifier(string attributeName, float modiferMagnitude, GEOperation operation, ModifierMagnitudeCalculation? mmc)
    {
        AttributePath path = AttributePath.Of(attributeName)
            ?? throw new ArgumentException($"An attribute is named by its set and its own name, \"Set.Attribute\", not \"{attributeName}\".", nameof(attributeName));
        AttributeName = attributeName;
        AttributeSetName = path.Set;
        AttributeShortName = path.Attribute;
        ModiferMagnitude = modiferMagnitude;
        Operation = operation;
        MMC = mmc;
    }

    public readonly float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude) =>
        MMC == null ? ModiferMagnitude : MMC.CalculateMagnitude(spec, modifierMagnitude, this);

    public void SetModiferMagnitude(float value) => ModiferMagnitude = value;

    /// <summary>For tools, after a new <see cref="AttributeName"/>: attributes that don't stack can only be overridden.</summary>
    public void OnAttributeChanged()
    {
        SplitName();
        if (ReflectionHelper.GetAttribute(AttributeName ?? "") is not { CalculateMode: CalculateMode.Stacking })
            Operation = GEOperation.Override;
    }

    internal void SplitName()
    {
        AttributePath? path = AttributePath.Of(AttributeName);
        AttributeSetName = path?.Set ?? "";
        AttributeShortName = path?.Attribute ?? "";
    }
}
