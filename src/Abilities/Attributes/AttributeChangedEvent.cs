namespace GAS.Runtime;

/// <summary>An event that game code publishes when an entity's attribute changes.</summary>
public class AttributeChangedEvent : EventBase<AttributeChangedEventArgs>
{
    public void Publish(AbilitySystemComponent owner, AttributeBase attribute, float oldValue, float newValue) =>
        Publish(new AttributeChangedEventArgs(owner, attribute, oldValue, newValue));
}
