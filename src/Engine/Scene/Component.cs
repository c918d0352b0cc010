using Engine.Application;

namespace Engine.Scene;

/// <summary>A part of a scene object. Its constructor sets plain state only: the object comes afterwards.</summary>
public abstract class Component : EngineObject
{
    private SceneObject? owner;
    private bool enabled = true, created, isEnding, ended;

    private protected Component() { }

    /// <summary>The object that it is part of.</summary>
    public SceneObject SceneObject
    {
        get
        {
            ThrowIfDestroyed();
            return owner!;
        }
    }

    /// <summary>That object's place.</summary>
    public Transform Transform => SceneObject.Transform;

    /// <summary>Whether it is switched on.</summary>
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

    /// <summary>Whether it is switched on and its object active; of a behaviour also whether <c>OnEnabled</c> has begun.</summary>
    public bool IsActive => IsAwake || enabled && owner is { ActiveInTree: true } && !IsRemoved && this is not StageBehaviour;

    /// <summary>Between its hooks for being switched on and off.</summary>
    internal bool IsAwake { get; private set; }

    internal bool WasCreated => created;

    internal bool HasEnded => ended;

    internal SceneObject? Owner => owner;

    private protected sealed override EngineObject NameOwner => owner ?? (EngineObject)this;

    /// <summary>The first hooks that are due: created once, enabled when switched on. Gives the first error, logs a second one.</summary>
    internal Exception? Wake()
    {
        Exception? error = null;
        if (!created && !IsPendingDestroy)
        {
            created = true;
            error = Try(static c => c.Created());
        }

        if (created && enabled && !IsAwake && !isEnding && owner is { ActiveInTree: true })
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

    /// <summary>Its values from a file or an original, before any hook.</summary>
    internal void SetEnabledQuietly(bool value) => enabled = value;

    /// <summary>Runs the last hooks, once; the object still stands as it was.</summary>
    internal virtual void End()
    {
        if (ended)
            return;
        isEnding = true;
        Doom();
        Sleep();
        // Its own hook may have ended it meanwhile.
        if (ended)
            return;
        ended = true;
        if (created && Try(static c => c.Ended()) is { } error)
            Log.Exception(error, this);
    }

    /// <summary>It has just become part of its object, also in a template: adds other components that it can't be without.</summary>
    internal virtual void Attached() { }

    /// <summary>Its object is active for the first time.</summary>
    internal virtual void Created() { }

    /// <summary>It takes part from now on.</summary>
    internal virtual void SwitchedOn() { }

    /// <summary>It no longer takes part.</summary>
    internal virtual void SwitchedOff() { }

    /// <summary>It is being destroyed.</summary>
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
