namespace GAS.Runtime;

/// <summary>Events that the game raises and hears, without knowing each other's parts.</summary>
public class GASEvents
{
    public static readonly AttributeChangedEvent AttributeChanged = new();

    static GASEvents() => App.Ended += AttributeChanged.Clear;
}

/// <summary>A list of handlers and the call to all of them.</summary>
public class EventBase<T> where T : EventArgs
{
    private event EventHandler<T>? Handlers;

    public void Subscribe(EventHandler<T> handler) => Handlers += handler;

    public void Unsubscribe(EventHandler<T> handler) => Handlers -= handler;

    public void Publish(T args) => Handlers?.Invoke(this, args);

    internal void Clear() => Handlers = null;
}

/// <summary>Somebody's attribute has another value.</summary>
public class AttributeChangedEvent : EventBase<AttributeChangedEventArgs>
{
    public void Publish(AbilitySystemComponent owner, AttributeBase attribute, float oldValue, float newValue) =>
        Publish(new AttributeChangedEventArgs(owner, attribute, oldValue, newValue));
}

/// <summary>Whose attribute changed, and how.</summary>
public class AttributeChangedEventArgs(AbilitySystemComponent owner, AttributeBase attribute, float oldValue, float newValue) : EventArgs
{
    public AbilitySystemComponent Owner { get; } = owner;
    public AttributeBase Attribute { get; } = attribute;
    public float OldValue { get; } = oldValue;
    public float NewValue { get; } = newValue;
}
