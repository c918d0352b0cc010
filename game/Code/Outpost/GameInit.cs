namespace Outpost;

/// <summary>Stands on the template that the client makes at the end of its start: with it the game begins.</summary>
public sealed class GameInit : StageBehaviour
{
    // One frame after its creation: the client's own state has done its work then.
    protected override void OnStarted()
    {
        // Light entities call this hook when they are destroyed; this game puts no effects on them.
        Bridge_AOT.RemoveActorFxFunc = static _ => { };
        GameStateManager.Instance.AddGameState(new GamePlaying());
        GameStateManager.Instance.OnEnterGamePlaying();
    }
}
