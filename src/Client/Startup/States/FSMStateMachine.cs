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
    /// and the outer transition then continues to its own target.
    /// </summary>
    public void GotoState(int stateID)
    {
        FSMState? old = GetCurrentState();
        if (old != null && currentStateID != exitedStateID)
            Leave(old);

        currentStateID = stateID;
        if (GetState(stateID) is { } next)
            Enter(next);
        else if (stateID >= 0)
            Log.Error($"StateMachine: Can't find state of {stateID}");

        old?.AfterExit();
    }

    public void Update() => GetCurrentState()?.Update();

    /// <summary>Exits the current state and disposes all states.</summary>
    public void Dispose()
    {
        GotoState(-1);
        foreach (FSMState state in states.Values)
            state.Dispose();
    }

    private void Leave(FSMState old)
    {
        exitedStateID = currentStateID;
        // Listeners must get a state's enter event before its exit event.
        RaiseEnterEvent(old);
        onExitState?.Invoke(new FSMStateEvent(FSMStateEvent.Exit, old.GetID()));
        old.Exit();
    }

    private void Enter(FSMState next)
    {
        if (exitedStateID == next.GetID())
            exitedStateID = -1;
        onBeforeEnterState?.Invoke(new FSMStateEvent(FSMStateEvent.BeforeEnter, next.GetID()));
        next.EnterTriggered = false;
        next.Enter();
        next.EnterOnce();
        RaiseEnterEvent(next);
    }

    private void RaiseEnterEvent(FSMState state)
    {
        if (state.EnterTriggered || onEnterState == null)
            return;
        state.EnterTriggered = true;
        onEnterState(new FSMStateEvent(FSMStateEvent.Enter, state.GetID()));
    }
}
