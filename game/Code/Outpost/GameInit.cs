namespace Outpost;

/// <summary>Stands on the template that the client makes at the end of its start: with it the game begins.</summary>
public sealed class GameInit : StageBehaviour
{
    protected override void OnStarted() => MainScreen.Open();
}
