namespace GAS.Runtime;

/// <summary>
/// An effect's change to one attribute. All specs of an effect share its modifier array; to change a modifier for one spec, pass a modified
/// copy to <see cref="GameplayEffectSpec.SetModifiers"/>.
/// </summary>
[Stored]
public struct GameplayEffectModifier
{
    public const int LABEL_WIDTH = 70;

    /// <summary>The full name, "Set.Attribute". The set name and short name fields hold its parts.</summary>
    public string AttributeName;
    public string AttributeSetName;
    public string AttributeShortName;
    public float ModiferMagnitude;
    public GEOperation Operation;

    /// <summary>Calculates the final magnitude. If null, <see cref="ModiferMagnitude"/> is used as it is.</summary>
    public ModifierMagnitudeCalculation? MMC;

    public GameplayEffectModifier(string attributeName, float modiferMagnitude, GEOperation operation, ModifierMagnitudeCalculation? mmc)
    {
        AttributePath path = AttributePath.Of(attributeName)
            ?? throw new ArgumentException($"Expected an attribute name of the form \"Set.Attribute\", got \"{attributeName}\".", nameof(attributeName));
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

    /// <summary>
    /// For authoring tools, after <see cref="AttributeName"/> has changed: splits the name, and forces Override unless the attribute is in
    /// Stacking mode.
    /// </summary>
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
