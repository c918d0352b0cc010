namespace GAS.Runtime;

/// <summary>Uses the value that the caller registered on the spec under a tag, or 0 if there is none.</summary>
public class SetByCallerFromTagModCalculation : ModifierMagnitudeCalculation
{
    [Stored] internal GameplayTag _tag;

    public override float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier) => spec.GetMapValue(_tag) ?? 0;
}
