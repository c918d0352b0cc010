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
        FirstError error = default;
        if (old != null && currentStateID != exitedStateID)
            Leave(old, ref error);

        currentStateID = stateID;
        if (GetState(stateID) is { } next)
            Enter(next, ref error);
        else if (stateID >= 0)
            Log.Error($"StateMachine: Can't find state of {stateID}");

        if (old != null)
            error.Run(static state => state.AfterExit(), old);
        error.Throw();
    }

    public void Update() => GetCurrentState()?.Update();

    /// <summary>Exits the current state and disposes all states.</summary>
    public void Dispose()
    {
        FirstError error = default;
        error.Run(static machine => machine.GotoState(-1), this);
        foreach (FSMState state in states.Values.ToArray())
            error.Run(static state => state.Dispose(), state);
        error.Throw();
    }

    private static void Raise(ref DataDelegate<FSMStateEvent>? listeners, string type, FSMState state) =>
        Callbacks.Run(ref listeners, new FSMStateEvent(type, state.GetID()), static (listener, e) => listener(e));

    private void Leave(FSMState old, ref FirstError error)
    {
        exitedStateID = currentStateID;
        // Listeners must get a state's enter event before its exit event.
        RaiseEnterEvent(old);
        Raise(ref onExitState, FSMStateEvent.Exit, old);
        error.Run(static state => state.Exit(), old);
    }

    private void Enter(FSMState next, ref FirstError error)
    {
        if (exitedStateID == next.GetID())
            exitedStateID = -1;
        Raise(ref onBeforeEnterState, FSMStateEvent.BeforeEnter, next);
        next.EnterTriggered = false;
        error.Run(static state => state.Enter(), next);
        error.Run(static state => state.EnterOnce(), next);
        RaiseEnterEvent(next);
    }

    private void RaiseEnterEvent(FSMState state)
    {
        if (state.EnterTriggered || onEnterState == null)
            return;
        state.EnterTriggered = true;
        Raise(ref onEnterState, FSMStateEvent.Enter, state);
    }
}
