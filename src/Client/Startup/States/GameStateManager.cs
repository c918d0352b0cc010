/// <summary>The one state machine of the game, which the client begins and the game code carries on.</summary>
public class GameStateManager : Singleton<GameStateManager>
{
    private FSMStateMachine? gameStateMachine;

    private FSMStateMachine Machine => gameStateMachine ?? throw new InvalidOperationException("The game's states are made when the launcher starts.");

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

    /// <summary>Moves on to the state after the current one.</summary>
    public void FinishCurrState() => Machine.GetCurrentState()?.FinishState();
}
