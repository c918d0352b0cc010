namespace Outpost;

/// <summary>The game's entry point: the component on the template that the client instantiates at the end of start-up.</summary>
public sealed class GameInit : StageBehaviour
{
    // Not OnCreated: that runs while the client is still entering its own state.
    protected override void OnStarted()
    {
        // Light entities call this hook when they are destroyed; this game puts no effects on them.
        Bridge_AOT.RemoveActorFxFunc = static _ => { };
        GameStateManager.Instance.AddGameState(new GamePlaying());
        GameStateManager.Instance.OnEnterGamePlaying();
    }
}
