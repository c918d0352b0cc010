using System.Collections;
using Engine.Application;

namespace Engine.Scene;

/// <summary>The base class for scripts on scene objects. Hooks run on the main thread; those that aren't overridden cost nothing per frame.</summary>
public abstract class StageBehaviour : Component
{
    /// <summary>Called once, when the object first becomes active, even if this component is disabled.</summary>
    protected virtual void OnCreated() { }
    /// <summary>Called whenever the component becomes enabled on an active object.</summary>
    protected virtual void OnEnabled() { }
    /// <summary>Called once, before the first <see cref="OnFrame"/>.</summary>
    protected virtual void OnStarted() { }
    /// <summary>Called every frame while the component is enabled and active.</summary>
    protected virtual void OnFrame() { }
    /// <summary>Called every frame after all <see cref="OnFrame"/> hooks, coroutines and animation, and before rendering.</summary>
    protected virtual void OnLateFrame() { }
    /// <summary>Called when the component is disabled or its object is deactivated, and before it is destroyed while enabled.</summary>
    protected virtual void OnDisabled() { }
    /// <summary>Called once when the component is destroyed, provided <see cref="OnCreated"/> has run.</summary>
    protected virtual void OnDestroyed() { }
    /// <summary>Called when the window gains or loses focus.</summary>
    protected virtual void OnFocusChanged(bool focused) { }
    /// <summary>Called at shutdown, before the scene is destroyed.</summary>
    protected virtual void OnQuitting() { }

    /// <summary>Starts a coroutine and runs it to its first yield. Logs an error and returns null if the object is inactive.</summary>
    /// <remarks>The coroutine stops when it throws, the object is deactivated or the component is destroyed; disabling doesn't stop it.</remarks>
    public Routine? StartRoutine(IEnumerator steps)
    {
        Routine? handle = null;
        return RestartRoutine(ref handle, steps);
    }

    /// <summary>Starts a coroutine method by name. Logs an error and returns null if none matches or the object is inactive.</summary>
    public Routine? StartRoutine(string method, object? argument = null)
    {
        if (CallsByName.Invoke(this, method, argument, out object? result) && result is IEnumerator steps)
        {
            Routine? handle = null;
            return Start(ref handle, steps, method);
        }

        Log.Error($"{GetType().Name} has no coroutine {method} that accepts this argument.", this);
        return null;
    }

    /// <summary>Replaces the coroutine in <paramref name="handle"/>: stops the old one and stores the new one before running its first step.</summary>
    public Routine? RestartRoutine(ref Routine? handle, IEnumerator steps)
    {
        ArgumentNullException.ThrowIfNull(steps);
        return Start(ref handle, steps, null);
    }

    /// <summary>Stops a coroutine; null is ignored.</summary>
    public void StopRoutine(Routine? routine) => routine?.Stop();

    /// <summary>Stops this component's coroutine that was started with the given enumerator.</summary>
    public void StopRoutine(IEnumerator steps) => FirstRoutine?.StopOwn(routine => routine.Runs(steps));

    /// <summary>Stops this component's coroutines that were started by the given method name.</summary>
    public void StopRoutine(string method)
    {
        ArgumentNullException.ThrowIfNull(method);
        FirstRoutine?.StopOwn(routine => routine.Method == method);
    }

    /// <summary>Stops all coroutines of this component.</summary>
    public void StopAllRoutines()
    {
        while (FirstRoutine is { } routine)
            routine.Stop();
    }

    /// <summary>The head of this component's linked list of running coroutines, newest first.</summary>
    internal Routine? FirstRoutine { get; set; }

    internal bool IsStarted { get; private set; }

    internal void Start()
    {
        if (IsStarted)
            return;
        IsStarted = true;
        OnStarted();
    }

    internal void Frame() => OnFrame();

    internal void LateFrame() => OnLateFrame();

    internal void FocusChanged(bool focused) => OnFocusChanged(focused);

    internal void Quitting() => OnQuitting();

    internal sealed override void Created() => OnCreated();

    internal sealed override void SwitchedOn()
    {
        if (!IsStarted)
            Module<SceneTree>.Current.StartLater(this);
        OnEnabled();
    }

    internal sealed override void SwitchedOff() => OnDisabled();

    internal sealed override void Ended() => OnDestroyed();

    internal sealed override void End()
    {
        StopAllRoutines();
        base.End();
        // The disable and destroy hooks may have started new coroutines.
        StopAllRoutines();
    }

    private Routine? Start(ref Routine? handle, IEnumerator steps, string? method)
    {
        ThrowIfDestroyed();
        if (!SceneObject.ActiveInTree)
        {
            Log.Error($"Can't start a coroutine on \"{Name}\": the object is inactive.", this);
            return null;
        }

        handle?.Stop();
        var routine = new Routine(this, steps, method);
        handle = routine;
        Module<RoutineRunner>.Current.Start(routine);
        return routine;
    }
}
