using Engine.Application;
using Engine.Scene;

/// <summary>A tweener's completion handler: methods named in a template, or a callback.</summary>
[Stored]
public sealed class EventDelegate
{
    /// <summary>The methods that a template binds by name.</summary>
    public Signal methods = new();
    /// <summary>Whether the handler is removed when it is called.</summary>
    public bool oneShot;

    private readonly Action? callback;

    public EventDelegate() { }

    public EventDelegate(Action callback, bool oneShot = false)
    {
        ArgumentNullException.ThrowIfNull(callback);
        (this.callback, this.oneShot) = (callback, oneShot);
    }

    /// <summary>Invokes the callback and the bound methods. An exception is logged, by its cause if it has one.</summary>
    public void Execute()
    {
        foreach (Action each in Delegate.EnumerateInvocationList(callback))
        {
            try
            {
                each();
            }
            catch (Exception e)
            {
                Log.Exception(e.InnerException ?? e, UITweener.current);
            }
        }

        methods?.Invoke();
    }

    internal bool Calls(Action? action) => action != null && callback == action;

    internal bool IsSameAs(EventDelegate other) => ReferenceEquals(this, other) || Calls(other.callback);
}
