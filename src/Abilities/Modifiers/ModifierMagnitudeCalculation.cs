namespace GAS.Runtime;

/// <summary>Calculates a modifier's magnitude for a given effect spec.</summary>
public abstract class ModifierMagnitudeCalculation : DataObject
{
    public const int WIDTH_LABEL = 70;

    public string Description = "";

    public abstract float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier);
}
