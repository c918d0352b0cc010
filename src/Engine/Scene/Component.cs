using Engine.Application;

namespace Engine.Scene;

/// <summary>The base class of everything attached to a scene object. Constructors run before it is attached and must only set plain state.</summary>
public abstract class Component : EngineObject
{
    private SceneObject? owner;
    private bool enabled = true, created, ended;

    private protected Component() { }

    /// <summary>The object that this component is attached to.</summary>
    public SceneObject SceneObject
    {
        get
        {
            ThrowIfDestroyed();
            return owner!;
        }
    }

    /// <summary>The transform of the object that this component is attached to.</summary>
    public Transform Transform => SceneObject.Transform;

    /// <summary>The component's own on/off switch. On an active object, changing it runs the enable or disable hook immediately.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            ThrowIfDestroyed();
            if (enabled == value)
                return;
            enabled = value;
            if (!value)
                Sleep();
            else if (owner is { ActiveInTree: true } && Wake() is { } error)
                Log.Exception(error, this);
        }
    }

    /// <summary>True if the component is enabled and its object is active. For a behaviour, true only once <c>OnEnabled</c> has been called.</summary>
    public bool IsActive => IsAwake || enabled && owner is { ActiveInTree: true } && !IsRemoved && this is not StageBehaviour;

    /// <summary>True from the enable hook until the disable hook.</summary>
    internal bool IsAwake { get; private set; }

    /// <summary>True once the creation hook has run. Only then does the destroy hook run, so rent nothing before.</summary>
    protected internal bool WasCreated => created;

    internal bool HasEnded => ended;

    internal SceneObject? Owner => owner;

    private protected sealed override EngineObject NameOwner => owner ?? (EngineObject)this;

    /// <summary>Runs the creation and enable hooks if they are due. Returns the first exception and logs a second one.</summary>
    internal Exception? Wake()
    {
        Exception? error = null;
        if (!created && !IsPendingDestroy)
        {
            created = true;
            error = Try(static c => c.Created());
        }

        if (created && enabled && !IsAwake && !IsPendingDestroy && owner is { ActiveInTree: true })
        {
            IsAwake = true;
            Exception? second = Try(static c => c.SwitchedOn());
            if (error != null && second != null)
                Log.Exception(second, this);
            error ??= second;
        }

        return error;
    }

    internal void Sleep()
    {
        if (!IsAwake)
            return;
        IsAwake = false;
        if (Try(static c => c.SwitchedOff()) is { } error)
            Log.Exception(error, this);
    }

    internal void Attach(SceneObject owner) => this.owner = owner;

    /// <summary>Sets the enabled flag without running hooks, for loading and cloning.</summary>
    internal void SetEnabledQuietly(bool value) => enabled = value;

    /// <summary>Runs the disable and destroy hooks once, while the object is still intact.</summary>
    internal virtual void End()
    {
        if (ended)
            return;
        MarkPendingDestroy();
        Sleep();
        // The disable hook may have destroyed the component re-entrantly.
        if (ended)
            return;
        ended = true;
        if (created && Try(static c => c.Ended()) is { } error)
            Log.Exception(error, this);
    }

    /// <summary>Called right after the component is attached, in templates too. Override it to add required components.</summary>
    internal virtual void Attached() { }

    /// <summary>Called once, when the object first becomes active.</summary>
    internal virtual void Created() { }

    /// <summary>Called whenever the component becomes enabled and active.</summary>
    internal virtual void SwitchedOn() { }

    /// <summary>Called whenever the component is disabled or its object is deactivated.</summary>
    internal virtual void SwitchedOff() { }

    /// <summary>Called when the component is destroyed, provided <see cref="Created"/> has run.</summary>
    internal virtual void Ended() { }

    private Exception? Try(Action<Component> hook)
    {
        try
        {
            hook(this);
            return null;
        }
        catch (Exception e)
        {
            return e;
        }
    }
}
