namespace GAS.Runtime;

/// <summary>How modifiers combine into an attribute's current value.</summary>
public enum CalculateMode
{
    /// <summary>Modifiers are applied to the base value one after another.</summary>
    Stacking = 0,
    MinValueOnly = 1,
    MaxValueOnly = 2,
}

/// <summary>Which operations an attribute accepts: the flag 1 &lt;&lt; n stands for the <see cref="GEOperation"/> n.</summary>
[Flags]
public enum SupportedOperation : byte
{
    None = 0,
    Add = 1,
    Multiply = 2,
    Override = 4,
    Minus = 8,
    Divide = 16,
    All = 31,
}

/// <summary>An attribute's values and bounds, and details of the last instant effect that changed its base value.</summary>
public struct AttributeValue(float baseValue, CalculateMode calculateMode, SupportedOperation supportedOperation, float minValue, float maxValue)
{
    public CalculateMode CalculateMode { get; } = calculateMode;
    public SupportedOperation SupportedOperation { get; } = supportedOperation;
    public float BaseValue { get; private set; } = baseValue;
    public float CurrentValue { get; private set; } = baseValue;

    /// <summary>The lower bound of the current value. The base value is never clamped.</summary>
    public float MinValue { get; private set; } = minValue;
    public float MaxValue { get; private set; } = maxValue;

    public string GameplayEffectName { get; private set; } = "";
    public bool IsCrit { get; private set; }
    public int CasterEntityId { get; private set; } = -1;
    public bool IsFromPet { get; private set; }

    public void SetBaseValue(float value) => BaseValue = value;

    public void SetCurrentValue(float value) => CurrentValue = value;

    public void SetMinValue(float value) => MinValue = value;

    public void SetMaxValue(float value) => MaxValue = value;

    public void SetMinMaxValue(float min, float max) => (MinValue, MaxValue) = (min, max);

    public void SetGameplayEffectName(string value) => GameplayEffectName = value;

    public void SetCrit(bool value) => IsCrit = value;

    public void SetCasterEntityId(int value) => CasterEntityId = value;

    public void SetFromPet(bool value) => IsFromPet = value;

    public readonly bool IsSupportOperation(GEOperation operation)
    {
        var flag = (SupportedOperation)(1 << (int)operation);
        return (SupportedOperation & flag) == flag;
    }
}
