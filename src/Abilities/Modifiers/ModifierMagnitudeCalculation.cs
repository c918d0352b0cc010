namespace GAS.Runtime;

/// <summary>Makes the magnitude of a modifier from the effect that it belongs to.</summary>
public abstract class ModifierMagnitudeCalculation : DataObject
{
    public const int WIDTH_LABEL = 70;

    public string Description = "";

    public abstract float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier);
}
