namespace GAS.Runtime;

/// <summary>What whoever applied the effect registered under a name, else 0.</summary>
public class SetByCallerFromNameModCalculation : ModifierMagnitudeCalculation
{
    public string valueName = "";

    public override float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier) => spec.GetMapValue(valueName) ?? 0;
}
