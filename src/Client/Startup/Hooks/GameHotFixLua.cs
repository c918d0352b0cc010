using System.Collections;
using QUON.HotUpdate;

/// <summary>Lets the game trigger a version check when the player returns to the login screen.</summary>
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
