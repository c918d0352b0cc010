using System.Runtime.ExceptionServices;
using Engine.Application;
using Engine.Scene;

/// <summary>A finite state machine with states by ID, of which at most one is current.</summary>
public class FSMStateMachine
{
    public DataDelegate<FSMStateEvent>? onBeforeEnterState, onEnterState, onExitState;

    private readonly Dictionary<int, FSMState> states = [];
    private int currentStateID = -1;
    // The state that has been exited, so that a transition started by its exit hook doesn't exit it again.
    private int exitedStateID;
    private EngineObject? data;

    /// <summary>The key is ignored.</summary>
    public FSMStateMachine(int key = 0) { }

    /// <summary>The user data set by <see cref="SetData"/>.</summary>
    public EngineObject? GetData() => data;

    public void SetData(EngineObject? data) => this.data = data;

    public void AddState(FSMState state)
    {
        states.Add(state.GetID(), state);
        state.SetStateMachine(this);
    }

    /// <summary>Removes a state without calling its hooks.</summary>
    public void RemoveState(FSMState state) => states.Remove(state.GetID());

    public FSMState? GetState(int stateID) => stateID < 0 ? null : states.GetValueOrDefault(stateID);

    public int GetCurrentStateID() => currentStateID;

    public FSMState? GetCurrentState() => GetState(currentStateID);

    /// <summary>
    /// Exits the current state and enters another; a negative ID enters none. A call from inside a hook runs immediately,
    /// and the outer transition then continues to its own target. If hooks throw, the first exception is thrown after the transition.
    /// </summary>
    public void GotoState(int stateID)
    {
        FSMState? old = GetCurrentState();
        var hooks = new Hooks();
        if (old != null && currentStateID != exitedStateID)
            Leave(old, hooks);

        currentStateID = stateID;
        if (GetState(stateID) is { } next)
            Enter(next, hooks);
        else if (stateID >= 0)
            Log.Error($"StateMachine: Can't find state of {stateID}");

        if (old != null)
            hooks.Run(old.AfterExit);
        hooks.ThrowFirst();
    }

    public void Update() => GetCurrentState()?.Update();

    /// <summary>Exits the current state and disposes all states.</summary>
    public void Dispose()
    {
        var hooks = new Hooks();
        hooks.Run(() => GotoState(-1));
        foreach (FSMState state in states.Values.ToArray())
            hooks.Run(state.Dispose);
        hooks.ThrowFirst();
    }

    private static void Raise(ref DataDelegate<FSMStateEvent>? listeners, string type, FSMState state) =>
        Callbacks.Run(ref listeners, new FSMStateEvent(type, state.GetID()), static (listener, e) => listener(e));

    private void Leave(FSMState old, Hooks hooks)
    {
        exitedStateID = currentStateID;
        // Listeners must get a state's enter event before its exit event.
        RaiseEnterEvent(old);
        Raise(ref onExitState, FSMStateEvent.Exit, old);
        hooks.Run(old.Exit);
    }

    private void Enter(FSMState next, Hooks hooks)
    {
        if (exitedStateID == next.GetID())
            exitedStateID = -1;
        Raise(ref onBeforeEnterState, FSMStateEvent.BeforeEnter, next);
        next.EnterTriggered = false;
        hooks.Run(next.Enter);
        hooks.Run(next.EnterOnce);
        RaiseEnterEvent(next);
    }

    private void RaiseEnterEvent(FSMState state)
    {
        if (state.EnterTriggered || onEnterState == null)
            return;
        state.EnterTriggered = true;
        Raise(ref onEnterState, FSMStateEvent.Enter, state);
    }

    /// <summary>Runs the hooks of a transition, so that one that throws doesn't leave the transition half done.</summary>
    private sealed class Hooks
    {
        private ExceptionDispatchInfo? first;

        public void Run(Action hook)
        {
            try
            {
                hook();
            }
            catch (Exception e) when (first == null)
            {
                first = ExceptionDispatchInfo.Capture(e);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }

        public void ThrowFirst() => first?.Throw();
    }
}
