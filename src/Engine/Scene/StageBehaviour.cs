using System.Collections;
using Engine.Application;

namespace Engine.Scene;

/// <summary>The base of all code on scene objects: override the hooks that you need, the others cost nothing.</summary>
public abstract class StageBehaviour : Component
{
    /// <summary>Once, when the object is active for the first time.</summary>
    protected virtual void OnCreated() { }
    /// <summary>Each time when component and object are both active.</summary>
    protected virtual void OnEnabled() { }
    /// <summary>Once, before the first frame hook.</summary>
    protected virtual void OnStarted() { }
    /// <summary>In every frame.</summary>
    protected virtual void OnFrame() { }
    /// <summary>In every frame, after the regular work.</summary>
    protected virtual void OnLateFrame() { }
    /// <summary>Each time when component or object cease to be active.</summary>
    protected virtual void OnDisabled() { }
    /// <summary>Once, at the end.</summary>
    protected virtual void OnDestroyed() { }
    /// <summary>The window got or lost the focus.</summary>
    protected virtual void OnFocusChanged(bool focused) { }
    /// <summary>The program ends.</summary>
    protected virtual void OnQuitting() { }

    /// <summary>Runs steps over several frames; the first one runs within the call. Null on an inactive object.</summary>
    public Routine? StartRoutine(IEnumerator steps)
    {
        Routine? handle = null;
        return RestartRoutine(ref handle, steps);
    }

    /// <summary>The same for a method of this component, found by name.</summary>
    public Routine? StartRoutine(string method, object? argument = null)
    {
        if (CallsByName.Invoke(this, method, argument, out object? result) && result is IEnumerator steps)
        {
            Routine? handle = null;
            return Start(ref handle, steps, method);
        }

        Log.Error($"{GetType().Name} has no routine {method} that takes this argument.", this);
        return null;
    }

    /// <summary>Stops the routine in <paramref name="handle"/>, stores the new one there, and only then runs its first step.</summary>
    public Routine? RestartRoutine(ref Routine? handle, IEnumerator steps)
    {
        ArgumentNullException.ThrowIfNull(steps);
        return Start(ref handle, steps, null);
    }

    /// <summary>Ends a routine.</summary>
    public void StopRoutine(Routine? routine) => routine?.Stop();

    /// <summary>Ends the routine that runs these steps.</summary>
    public void StopRoutine(IEnumerator steps) => FirstRoutine?.StopOwn(routine => routine.Runs(steps));

    /// <summary>Ends the routines started by this name.</summary>
    public void StopRoutine(string method)
    {
        ArgumentNullException.ThrowIfNull(method);
        FirstRoutine?.StopOwn(routine => routine.Method == method);
    }

    /// <summary>Ends all routines of this component.</summary>
    public void StopAllRoutines()
    {
        while (FirstRoutine is { } routine)
            routine.Stop();
    }

    /// <summary>The newest routine of this component; they are linked.</summary>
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
        // The last hooks may have started others.
        StopAllRoutines();
    }

    private Routine? Start(ref Routine? handle, IEnumerator steps, string? method)
    {
        ThrowIfDestroyed();
        if (!SceneObject.ActiveInTree)
        {
            Log.Error($"No routine starts on \"{Name}\": the object is inactive.", this);
            return null;
        }

        handle?.Stop();
        var routine = new Routine(this, steps, method);
        handle = routine;
        Module<RoutineRunner>.Current.Start(routine);
        return routine;
    }
}
