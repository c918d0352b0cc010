/// <summary>Owns the game's state machine. The client runs its first states, and the game's code adds the rest.</summary>
public class GameStateManager : Singleton<GameStateManager>
{
    private FSMStateMachine? gameStateMachine;

    private FSMStateMachine Machine => gameStateMachine ?? throw new InvalidOperationException("InitGameStateMachine has not been called yet.");

    public void InitGameStateMachine()
    {
        gameStateMachine = FSMStateManager.GetInstance().CreateStateMachine();
        var start = new GameStartState(GameStateId.GameStart);
        start.SetNextID(GameStateId.GameHotUpdate);
        AddGameState(start);
        AddGameState(new GameHotUpdateState(GameStateId.GameHotUpdate));
        AddGameState(new GameInitState(GameStateId.GameInit));
    }

    public void AddGameState(FSMState state) => Machine.AddState(state);

    public void OnStartGame() => Machine.GotoState(GameStateId.GameStart);

    public void OnEnterGameHotUpdate() => Machine.GotoState(GameStateId.GameHotUpdate);

    public void OnEnterGamePlaying() => Machine.GotoState(GameStateId.GamePlaying);

    public void OnExitToLogin() { }

    /// <summary>Moves to the current state's next state, if it has one.</summary>
    public void FinishCurrState() => Machine.GetCurrentState()?.FinishState();
}
