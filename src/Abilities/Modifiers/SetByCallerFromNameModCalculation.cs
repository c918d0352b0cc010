namespace GAS.Runtime;

/// <summary>Uses the value that the caller registered on the spec under a name, or 0 if there is none.</summary>
public class SetByCallerFromNameModCalculation : ModifierMagnitudeCalculation
{
    public string valueName = "";

    public override float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier) =>
        spec.GetMapValue(valueName) ?? 0;
}
