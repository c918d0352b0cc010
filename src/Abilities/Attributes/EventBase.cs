namespace GAS.Runtime;

/// <summary>A simple publish/subscribe event. Handlers run synchronously.</summary>
public class EventBase<T>
{
    private event EventHandler<T>? Handlers;

    public void Subscribe(EventHandler<T> handler) => Handlers += handler;

    public void Unsubscribe(EventHandler<T> handler) => Handlers -= handler;

    public void Publish(T args) =>
        Callbacks.Run(ref Handlers, (sender: this, args), static (handler, call) => handler(call.sender, call.args));

    internal void Clear() => Handlers = null;
}
