using Engine.Application;

/// <summary>Base of all states. A derived one overrides the hooks that it needs.</summary>
public class FSMState(int id)
{
    /// <summary>Hears of the exit and the after-exit of this state alone.</summary>
    public DataDelegate<FSMStateEvent>? onStateEnterOrExitEvent;

    /// <summary>The state to which <see cref="FinishState"/> moves; -1 for none.</summary>
    protected int nextStateID = -1;

    private readonly int id = id;
    private FSMStateMachine? stateMachine;
    private bool needEnterOnce = true, needUpdateOnEnter, exiting;

    public delegate void DataDelegate<in T>(T data);

    public delegate void CallbackOnStateExit();

    /// <summary>Whether the machine's listeners have heard of the present entry.</summary>
    public bool EnterTriggered { get; set; }

    public void SetStateMachine(FSMStateMachine? stateMachine) => this.stateMachine = stateMachine;

    public FSMStateMachine? GetStateMachine() => stateMachine;

    public int GetID() => id;

    public void SetNextID(int nextID) => nextStateID = nextID;

    public int GetNextID() => nextStateID;

    public void ClearNextState() => nextStateID = -1;

    public bool IsExiting() => exiting;

    public void Enter()
    {
        needUpdateOnEnter = true;
        LeveledLog.Normal($"==FSM====== {GetType().Name} ----> OnEnter ========");
        OnEnter();
    }

    public void Exit()
    {
        exiting = true;
        onStateEnterOrExitEvent?.Invoke(new FSMStateEvent(FSMStateEvent.Exit, id));
        LeveledLog.Normal($"==FSM====== {GetType().Name} ----> OnExit ========");
        OnExit();
        exiting = false;
    }

    public void AfterExit()
    {
        OnAfterExit();
        onStateEnterOrExitEvent?.Invoke(new FSMStateEvent(FSMStateEvent.AfterExit, id));
    }

    public void Update()
    {
        UpdateOnEnter();
        OnUpdate();
    }

    /// <summary>The first half of an update, due once after each entry.</summary>
    public void UpdateOnEnter()
    {
        if (!needUpdateOnEnter)
            return;
        needUpdateOnEnter = false;
        OnUpdateOnEnter();
    }

    public void EnterOnce()
    {
        if (!needEnterOnce)
            return;
        needEnterOnce = false;
        OnEnterOnce();
    }

    /// <summary>Moves on to the next state, if there is one.</summary>
    public void FinishState()
    {
        if (nextStateID != -1)
            stateMachine!.GotoState(nextStateID);
    }

    public void Dispose() => OnDispose();

    public virtual void OnEnter() { }

    public virtual void OnExit() { }

    /// <summary>Once the next state has been entered.</summary>
    public virtual void OnAfterExit() { }

    public virtual void OnUpdate() { }

    /// <summary>After the first entry only.</summary>
    public virtual void OnEnterOnce() { }

    /// <summary>Before the first update after each entry.</summary>
    public virtual void OnUpdateOnEnter() { }

    public virtual void OnDispose() { }
}
