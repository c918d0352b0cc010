using System.Collections;
using QUON.HotUpdate;

/// <summary>Lets the game ask for a new look at the version when the player is back at the login.</summary>
public static class GameHotFixLua
{
    public static void OnReturnLoginStatus(int state)
    {
        if (Launcher.Instance is { } launcher)
            launcher.StartRoutine(ReCheckVersion());
    }

    private static IEnumerator ReCheckVersion()
    {
        yield return null;
        HotUpdateManager.Instance.ReCheckVersion();
    }
}
