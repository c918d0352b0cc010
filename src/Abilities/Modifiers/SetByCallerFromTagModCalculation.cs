namespace GAS.Runtime;

/// <summary>What whoever applied the effect registered under a tag, else 0.</summary>
public class SetByCallerFromTagModCalculation : ModifierMagnitudeCalculation
{
    [Stored] internal GameplayTag _tag;

    public override float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier) => spec.GetMapValue(_tag) ?? 0;
}
