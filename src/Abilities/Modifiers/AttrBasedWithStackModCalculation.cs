namespace GAS.Runtime;

/// <summary>The attribute-based magnitude, combined with sK × stacks + sB when the effect stacks.</summary>
public class AttrBasedWithStackModCalculation : AttributeBasedModCalculation
{
    public float sK = 1;
    public float sB;
    public StackMagnitudeOperation stackMagnitudeOperation;

    public enum StackMagnitudeOperation
    {
        Add = 0,
        Multiply = 1,
    }

    /// <summary>For authoring tools: the formula as rich text, with the current values filled in.</summary>
    public string FinalFormulae
    {
        get
        {
            string formula = stackMagnitudeOperation switch
            {
                StackMagnitudeOperation.Multiply => $"({attributeName} * {k} + {b}) * (StackCount * {sK} + {sB})",
                StackMagnitudeOperation.Add => $"({attributeName} * {k} + {b}) + (StackCount * {sK} + {sB})",
                _ => "",
            };
            return $"<size=15><b><color=green>{formula}</color></b></size>";
        }
    }

    public override float CalculateMagnitude(GameplayEffectSpec spec, float modifierMagnitude, GameplayEffectModifier modifier)
    {
        float magnitude = base.CalculateMagnitude(spec, modifierMagnitude, modifier);
        if (spec.Stacking.stackingType == StackingType.None)
            return magnitude;
        float stacks = sK * spec.StackCount + sB;
        return stackMagnitudeOperation == StackMagnitudeOperation.Multiply ? magnitude * stacks : magnitude + stacks;
    }
}
