using Engine.Application;
using Engine.Scene;

/// <summary>States by number, of which at most one is current.</summary>
public class FSMStateMachine
{
    public DataDelegate<FSMStateEvent>? onBeforeEnterState, onEnterState, onExitState;

    private readonly Dictionary<int, FSMState> states = [];
    private int currentStateID = -1;
    // The state whose exit has run: a move out of its exit hook must not run that again.
    private int exitedStateID;
    private EngineObject? data;

    /// <summary>The key is for the caller's own order; the machine doesn't use it.</summary>
    public FSMStateMachine(int key = 0) { }

    /// <summary>Whatever the users of this machine attached to it.</summary>
    public EngineObject? GetData() => data;

    public void SetData(EngineObject? data) => this.data = data;

    public void AddState(FSMState state)
    {
        states.Add(state.GetID(), state);
        state.SetStateMachine(this);
    }

    /// <summary>Takes a state away without calling its hooks.</summary>
    public void RemoveState(FSMState state) => states.Remove(state.GetID());

    public FSMState? GetState(int stateID) => stateID < 0 ? null : states.GetValueOrDefault(stateID);

    public int GetCurrentStateID() => currentStateID;

    public FSMState? GetCurrentState() => GetState(currentStateID);

    /// <summary>
    /// Leaves the current state and enters another; a negative number enters none. A hook that calls this gets its move at once,
    /// and the outer one then goes on to its own target.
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

    /// <summary>Leaves the current state and disposes all.</summary>
    public void Dispose()
    {
        GotoState(-1);
        foreach (FSMState state in states.Values)
            state.Dispose();
    }

    private void Leave(FSMState old)
    {
        exitedStateID = currentStateID;
        // Nobody hears of an exit before he has heard of the entry.
        TellEntered(old);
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
        TellEntered(next);
    }

    private void TellEntered(FSMState state)
    {
        if (state.EnterTriggered || onEnterState == null)
            return;
        state.EnterTriggered = true;
        onEnterState(new FSMStateEvent(FSMStateEvent.Enter, state.GetID()));
    }
}
