/// <summary>The game's states. The client makes the first three, the game adds its own.</summary>
public static class GameStateId
{
    public const int GameStart = 1;
    public const int GameHotUpdate = 2;
    public const int GameInit = 3;
    public const int GamePlaying = 4;
    public const int GameRelaunch = 5;
    public const int GameAutoLogin = 6;
}
