namespace GAS.Runtime;

/// <summary>Computes stack count × k + b, or 0 for an effect that doesn't stack.</summary>
public class StackModCalculation : ModifierMagnitudeCalculation
{
    public float k = 1;
    public float b;

    public override float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier) =>
        spec.Stacking.stackingType == StackingType.None ? 0 : k * spec.StackCount + b;
}
