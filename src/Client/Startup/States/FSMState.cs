using Engine.Application;

/// <summary>Base of the states of an <see cref="FSMStateMachine"/>. A subclass overrides the hooks that it needs.</summary>
public class FSMState(int id)
{
    /// <summary>Invoked for this state's Exit and AfterExit events; despite the name, not on entry.</summary>
    public DataDelegate<FSMStateEvent>? onStateEnterOrExitEvent;

    /// <summary>The state to which <see cref="FinishState"/> moves; -1 for none.</summary>
    protected int nextStateID = -1;

    private readonly int id = id;
    private FSMStateMachine? stateMachine;
    private bool needEnterOnce = true, needUpdateOnEnter, exiting;

    public delegate void DataDelegate<in T>(T data);

    public delegate void CallbackOnStateExit();

    /// <summary>True once the machine has raised its enter event for the current entry.</summary>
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
        Callbacks.Run(ref onStateEnterOrExitEvent, new FSMStateEvent(FSMStateEvent.Exit, id), static (listener, e) => listener(e));
        LeveledLog.Normal($"==FSM====== {GetType().Name} ----> OnExit ========");
        try
        {
            OnExit();
        }
        finally
        {
            exiting = false;
        }
    }

    public void AfterExit()
    {
        try
        {
            OnAfterExit();
        }
        finally
        {
            Callbacks.Run(ref onStateEnterOrExitEvent, new FSMStateEvent(FSMStateEvent.AfterExit, id), static (listener, e) => listener(e));
        }
    }

    public void Update()
    {
        UpdateOnEnter();
        OnUpdate();
    }

    /// <summary>Calls <see cref="OnUpdateOnEnter"/>, once after each entry.</summary>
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

    /// <summary>Called after the next state has been entered.</summary>
    public virtual void OnAfterExit() { }

    public virtual void OnUpdate() { }

    /// <summary>Called after <see cref="OnEnter"/>, on the first entry only.</summary>
    public virtual void OnEnterOnce() { }

    /// <summary>Called before the first <see cref="OnUpdate"/> after each entry.</summary>
    public virtual void OnUpdateOnEnter() { }

    public virtual void OnDispose() { }
}
