namespace GAS.Runtime;

/// <summary>Somebody's attribute has another value.</summary>
public class AttributeChangedEvent : EventBase<AttributeChangedEventArgs>
{
    public void Publish(AbilitySystemComponent owner, AttributeBase attribute, float oldValue, float newValue) =>
        Publish(new AttributeChangedEventArgs(owner, attribute, oldValue, newValue));
}
