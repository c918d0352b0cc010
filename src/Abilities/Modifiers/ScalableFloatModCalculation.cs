using GAS.General;

namespace GAS.Runtime;

/// <summary>Computes magnitude × k + b.</summary>
public class ScalableFloatModCalculation : ModifierMagnitudeCalculation
{
    public const string Desc = GASTextDefine.SCALABLE_FLOAT_DESC;
    public const string Detail = GASTextDefine.SCALABLE_FLOAT_DETAIL;

    public float k = 1;
    public float b;

    public override float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier) => k * modifierMagnitude + b;
}
