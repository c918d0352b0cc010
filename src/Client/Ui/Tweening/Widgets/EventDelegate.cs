using Engine.Scene;

/// <summary>A tweener's completion handler: methods named in a template, or a callback.</summary>
[Stored]
public sealed class EventDelegate
{
    /// <summary>The methods that a template binds by name.</summary>
    public Signal methods = new();
    /// <summary>Whether the handler is removed after its first call.</summary>
    public bool oneShot;

    private readonly Action? callback;

    public EventDelegate() { }

    public EventDelegate(Action callback, bool oneShot = false)
    {
        ArgumentNullException.ThrowIfNull(callback);
        (this.callback, this.oneShot) = (callback, oneShot);
    }

    public void Execute()
    {
        callback?.Invoke();
        methods?.Invoke();
    }

    internal bool Calls(Action? action) => action != null && callback == action;

    internal bool IsSameAs(EventDelegate other) => ReferenceEquals(this, other) || Calls(other.callback);
}
