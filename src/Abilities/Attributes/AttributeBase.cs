namespace GAS.Runtime;

/// <summary>
/// A numeric stat of an entity. Instant effects change its base value permanently; its current value is computed from the base value and
/// the active effects.
/// </summary>
public class AttributeBase(
    string setName,
    string shortName,
    float value = 0,
    CalculateMode calculateMode = CalculateMode.Stacking,
    SupportedOperation supportedOperation = SupportedOperation.All,
    float minValue = float.MinValue,
    float maxValue = float.MaxValue)
{
    private AttributeValue value = new(value, calculateMode, supportedOperation, minValue, maxValue);

    private event Action<AttributeBase, float, float>? OnPostCurrentValueChange, OnPostBaseValueChange;

    private event Action<AttributeBase, float>? OnPreCurrentValueChange;

    private event Func<AttributeBase, float, float>? OnPreBaseValueChange;

    /// <summary>The full name, "Set.Attribute".</summary>
    public string Name { get; } = $"{setName}.{shortName}";
    public string SetName { get; } = setName;
    public string ShortName { get; } = shortName;

    /// <summary>The entity that has this attribute.</summary>
    public AbilitySystemComponent? Owner { get; private set; }

    /// <summary>A copy of the attribute's values and bounds.</summary>
    public AttributeValue Value => value;
    public float BaseValue => value.BaseValue;
    public float CurrentValue => value.CurrentValue;
    public float MinValue => value.MinValue;
    public float MaxValue => value.MaxValue;
    public CalculateMode CalculateMode => value.CalculateMode;
    public SupportedOperation SupportedOperation => value.SupportedOperation;

    // These four describe the last instant effect that changed the base value.
    public bool IsCrit => value.IsCrit;
    public bool IsFromPet => value.IsFromPet;
    public int CasterEntityId => value.CasterEntityId;
    public string GameplayEffectName => value.GameplayEffectName;

    /// <summary>Recomputes the current value when the base value changes; null while the owner is switched off.</summary>
    internal AttributeAggregator? Aggregator { get; set; }

    public void SetOwner(AbilitySystemComponent? owner) => Owner = owner;

    // New bounds apply the next time the current value is set.
    public void SetMinValue(float min) => value.SetMinValue(min);

    public void SetMaxValue(float max) => value.SetMaxValue(max);

    public void SetMinMaxValue(float min, float max) => value.SetMinMaxValue(min, max);

    public bool IsSupportOperation(GEOperation operation) => value.IsSupportOperation(operation);

    /// <summary>Clamps and stores the current value, and invokes the listeners if it changed. Attributes that track this one are among them.</summary>
    public void SetCurrentValue(float value)
    {
        if (value < MinValue)
            value = MinValue;
        else if (value > MaxValue)
            value = MaxValue;
        Callbacks.Run(ref OnPreCurrentValueChange, (attribute: this, value), static (listener, next) => listener(next.attribute, next.value));
        float old = CurrentValue;
        this.value.SetCurrentValue(value);
        if (!Numbers.Near(old, value))
        {
            Callbacks.Run(ref OnPostCurrentValueChange, (attribute: this, old, value),
                static (listener, change) => listener(change.attribute, change.old, change.value));
        }
    }

    /// <summary>
    /// Passes the value through the pre-change listeners, stores it unclamped, recomputes the current value, and invokes the post-change listeners if it
    /// changed.
    /// </summary>
    public void SetBaseValue(float value)
    {
        foreach (Func<AttributeBase, float, float> rewrite in Delegate.EnumerateInvocationList(OnPreBaseValueChange))
        {
            try
            {
                value = rewrite(this, value);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }

        float old = BaseValue;
        this.value.SetBaseValue(value);
        if (Numbers.Near(old, value))
            return;
        Aggregator?.BaseValueChanged();
        Callbacks.Run(ref OnPostBaseValueChange, (attribute: this, old, value), static (listener, change) => listener(change.attribute, change.old, change.value));
    }

    public void SetCurrentValueWithoutEvent(float value) => this.value.SetCurrentValue(value);

    public void SetBaseValueWithoutEvent(float value) => this.value.SetBaseValue(value);

    public void SetIsCrit(bool value) => this.value.SetCrit(value);

    public void SetCasterEntityId(int value) => this.value.SetCasterEntityId(value);

    public void SetGameplayEffectName(string value) => this.value.SetGameplayEffectName(value);

    public void SetFromPet(bool value) => this.value.SetFromPet(value);

    /// <summary>Adds a listener that receives the new base value and returns the value to store. Listeners are chained in order.</summary>
    public void RegisterPreBaseValueChange(Func<AttributeBase, float, float> func) => OnPreBaseValueChange += func;

    public void UnregisterPreBaseValueChange(Func<AttributeBase, float, float> func) => OnPreBaseValueChange -= func;

    // Post-change listeners receive the old and the new value.
    public void RegisterPostBaseValueChange(Action<AttributeBase, float, float> action) => OnPostBaseValueChange += action;

    public void UnregisterPostBaseValueChange(Action<AttributeBase, float, float> action) => OnPostBaseValueChange -= action;

    /// <summary>The listener sees the value that is about to be stored, but can't alter it.</summary>
    public void RegisterPreCurrentValueChange(Action<AttributeBase, float> action) => OnPreCurrentValueChange += action;

    public void UnregisterPreCurrentValueChange(Action<AttributeBase, float> action) => OnPreCurrentValueChange -= action;

    public void RegisterPostCurrentValueChange(Action<AttributeBase, float, float> action) => OnPostCurrentValueChange += action;

    public void UnregisterPostCurrentValueChange(Action<AttributeBase, float, float> action) => OnPostCurrentValueChange -= action;

    /// <summary>Removes all listeners, including the aggregator that keeps the current value up to date.</summary>
    public virtual void Dispose()
    {
        OnPreBaseValueChange = null;
        OnPostBaseValueChange = null;
        OnPreCurrentValueChange = null;
        OnPostCurrentValueChange = null;
        Aggregator = null;
    }
}
