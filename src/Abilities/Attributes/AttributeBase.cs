namespace GAS.Runtime;

/// <summary>
/// A number that an entity carries. Lasting changes write its base value; the current value is derived from it and from the
/// active effects.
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
    private Func<AttributeBase, float, float>[] preBaseValueChangeListeners = [];

    private event Action<AttributeBase, float, float>? OnPostCurrentValueChange, OnPostBaseValueChange;

    private event Action<AttributeBase, float>? OnPreCurrentValueChange;

    private event Func<AttributeBase, float, float>? OnPreBaseValueChange;

    /// <summary>"Set.Attribute".</summary>
    public string Name { get; } = $"{setName}.{shortName}";
    public string SetName { get; } = setName;
    public string ShortName { get; } = shortName;

    /// <summary>Who carries it.</summary>
    public AbilitySystemComponent? Owner { get; private set; }

    /// <summary>A copy of all its numbers.</summary>
    public AttributeValue Value => value;
    public float BaseValue => value.BaseValue;
    public float CurrentValue => value.CurrentValue;
    public float MinValue => value.MinValue;
    public float MaxValue => value.MaxValue;
    public CalculateMode CalculateMode => value.CalculateMode;
    public SupportedOperation SupportedOperation => value.SupportedOperation;

    // The last change of the base value by an instant effect.
    public bool IsCrit => value.IsCrit;
    public bool IsFromPet => value.IsFromPet;
    public int CasterEntityId => value.CasterEntityId;
    public string GameplayEffectName => value.GameplayEffectName;

    public void SetOwner(AbilitySystemComponent? owner) => Owner = owner;

    // New bounds hold from the next change of the current value on.
    public void SetMinValue(float min) => value.SetMinValue(min);

    public void SetMaxValue(float max) => value.SetMaxValue(max);

    public void SetMinMaxValue(float min, float max) => value.SetMinMaxValue(min, max);

    public bool IsSupportOperation(GEOperation operation) => value.IsSupportOperation(operation);

    /// <summary>Stores the value within its bounds and reports a change.</summary>
    public void SetCurrentValue(float value)
    {
        if (value < MinValue)
            value = MinValue;
        else if (value > MaxValue)
            value = MaxValue;
        OnPreCurrentValueChange?.Invoke(this, value);
        float old = CurrentValue;
        this.value.SetCurrentValue(value);
        if (!Numbers.Near(old, value))
            OnPostCurrentValueChange?.Invoke(this, old, value);
    }

    /// <summary>Stores the value, which listeners may rewrite first, and reports a change. It has no bounds.</summary>
    public void SetBaseValue(float value)
    {
        foreach (Func<AttributeBase, float, float> rewrite in preBaseValueChangeListeners)
            value = rewrite(this, value);
        float old = BaseValue;
        this.value.SetBaseValue(value);
        if (!Numbers.Near(old, value))
            OnPostBaseValueChange?.Invoke(this, old, value);
    }

    public void SetCurrentValueWithoutEvent(float value) => this.value.SetCurrentValue(value);

    public void SetBaseValueWithoutEvent(float value) => this.value.SetBaseValue(value);

    public void SetIsCrit(bool value) => this.value.SetCrit(value);

    public void SetCasterEntityId(int value) => this.value.SetCasterEntityId(value);

    public void SetGameplayEffectName(string value) => this.value.SetGameplayEffectName(value);

    public void SetFromPet(bool value) => this.value.SetFromPet(value);

    /// <summary>The function gets the new base value and returns the one to store; the next one gets that.</summary>
    public void RegisterPreBaseValueChange(Func<AttributeBase, float, float> func)
    {
        OnPreBaseValueChange += func;
        ListPreBaseValueChangeListeners();
    }

    public void UnregisterPreBaseValueChange(Func<AttributeBase, float, float> func)
    {
        OnPreBaseValueChange -= func;
        ListPreBaseValueChangeListeners();
    }

    // Listeners for what has changed get the old and the new value.
    public void RegisterPostBaseValueChange(Action<AttributeBase, float, float> action) => OnPostBaseValueChange += action;

    public void UnregisterPostBaseValueChange(Action<AttributeBase, float, float> action) => OnPostBaseValueChange -= action;

    /// <summary>The listener sees the value that is about to be stored, but can't alter it.</summary>
    public void RegisterPreCurrentValueChange(Action<AttributeBase, float> action) => OnPreCurrentValueChange += action;

    public void UnregisterPreCurrentValueChange(Action<AttributeBase, float> action) => OnPreCurrentValueChange -= action;

    public void RegisterPostCurrentValueChange(Action<AttributeBase, float, float> action) => OnPostCurrentValueChange += action;

    public void UnregisterPostCurrentValueChange(Action<AttributeBase, float, float> action) => OnPostCurrentValueChange -= action;

    /// <summary>Drops all listeners, also the one that derives the current value.</summary>
    public virtual void Dispose()
    {
        OnPreBaseValueChange = null;
        OnPostBaseValueChange = null;
        OnPreCurrentValueChange = null;
        OnPostCurrentValueChange = null;
        ListPreBaseValueChangeListeners();
    }

    private void ListPreBaseValueChangeListeners() =>
        preBaseValueChangeListeners = [.. Delegate.EnumerateInvocationList(OnPreBaseValueChange)];
}
