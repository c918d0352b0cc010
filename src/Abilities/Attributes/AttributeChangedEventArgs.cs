namespace GAS.Runtime;

public class AttributeChangedEventArgs(AbilitySystemComponent owner, AttributeBase attribute, float oldValue, float newValue) : EventArgs
{
    public AbilitySystemComponent Owner { get; } = owner;
    public AttributeBase Attribute { get; } = attribute;
    public float OldValue { get; } = oldValue;
    public float NewValue { get; } = newValue;
}
