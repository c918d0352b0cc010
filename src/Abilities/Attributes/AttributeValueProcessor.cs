namespace GAS.Runtime;

/// <summary>
/// Combines up to five attributes into one clamped value: (base + base bonus) × (1 + additive bonus) × multiplicative bonus × (1 −
/// penalty). It updates whenever an input changes, until it is disposed.
/// </summary>
public class AttributeValueProcessor : IDisposable
{
    private readonly AttributeBase baseAttribute;
    private readonly AttributeBase? baseAdditiveBonus, additiveBonus, multiplicativeBonus, maxValuePenalty;
    private Func<AttributeValueProcessor, float, float, float>? onPreValueChange;

    public AttributeValueProcessor(
        AttributeBase @base,
        AttributeBase? baseAdditiveBonus,
        AttributeBase? additiveBonus,
        AttributeBase? multiplicativeBonus,
        AttributeBase? maxValuePenalty,
        float minValue,
        float maxValue)
    {
        ArgumentNullException.ThrowIfNull(@base);
        baseAttribute = @base;
        this.baseAdditiveBonus = baseAdditiveBonus;
        this.additiveBonus = additiveBonus;
        this.multiplicativeBonus = multiplicativeBonus;
        this.maxValuePenalty = maxValuePenalty;
        MinValue = minValue;
        MaxValue = maxValue;
        Value = Total();
        foreach (AttributeBase? input in Inputs)
            input?.RegisterPostCurrentValueChange(InputChanged);
    }

    private event Action<AttributeValueProcessor, float, float>? OnPostValueChange;

    public float Value { get; private set; }
    public float MinValue { get; private set; }
    public float MaxValue { get; private set; }

    private AttributeBase?[] Inputs => [baseAttribute, baseAdditiveBonus, additiveBonus, multiplicativeBonus, maxValuePenalty];

    public static float CalculateTotalValue(
        AttributeBase @base,
        AttributeBase? baseAdditiveBonus,
        AttributeBase? additiveBonus,
        AttributeBase? multiplicativeBonus,
        AttributeBase? maxValuePenalty)
    {
        float total = @base.CurrentValue + (baseAdditiveBonus?.CurrentValue ?? 0);
        if (total == 0)
            return 0;
        if (additiveBonus != null)
            total *= 1 + additiveBonus.CurrentValue;
        if (multiplicativeBonus != null)
            total *= multiplicativeBonus.CurrentValue;
        if (maxValuePenalty != null)
            total *= 1 - maxValuePenalty.CurrentValue;
        return total;
    }

    // Setting a bound resets Value to the unclamped total; the bounds apply the next time an input changes.
    public void SetMinValue(float minValue) => SetMinMaxValue(minValue, MaxValue);

    public void SetMaxValue(float maxValue) => SetMinMaxValue(MinValue, maxValue);

    public void SetMinMaxValue(float minValue, float maxValue)
    {
        MinValue = minValue;
        MaxValue = maxValue;
        Value = Total();
    }

    /// <summary>Sets the single callback that receives the old and the new value and returns the value to store.</summary>
    public void SetPreValueChangeCallback(Func<AttributeValueProcessor, float, float, float>? action) => onPreValueChange = action;

    public void RegisterPostValueChange(Action<AttributeValueProcessor, float, float> action) => OnPostValueChange += action;

    public void UnregisterPostValueChange(Action<AttributeValueProcessor, float, float> action) => OnPostValueChange -= action;

    public void Dispose()
    {
        onPreValueChange = null;
        OnPostValueChange = null;
        foreach (AttributeBase? input in Inputs)
            input?.UnregisterPostCurrentValueChange(InputChanged);
    }

    private float Total() => CalculateTotalValue(baseAttribute, baseAdditiveBonus, additiveBonus, multiplicativeBonus, maxValuePenalty);

    private void InputChanged(AttributeBase attribute, float oldInput, float newInput)
    {
        float old = Value, value = Total();
        if (value < MinValue)
            value = MinValue;
        else if (value > MaxValue)
            value = MaxValue;
        try
        {
            value = onPreValueChange?.Invoke(this, old, value) ?? value;
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }

        // The callback may have changed an input, and with it the value.
        if (Value != old || Numbers.Near(old, value))
            return;
        Value = value;
        Callbacks.Run(ref OnPostValueChange, (self: this, old, value), static (listener, change) => listener(change.self, change.old, change.value));
    }
}
