/// <summary>The IDs of the game's states. The client registers the first three; the game adds the others.</summary>
public static class GameStateId
{
    public const int GameStart = 1;
    public const int GameHotUpdate = 2;
    public const int GameInit = 3;
    public const int GamePlaying = 4;
    public const int GameRelaunch = 5;
    public const int GameAutoLogin = 6;
}
