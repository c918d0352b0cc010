using Engine.Application;
using QUON.Common;
using QUON.HotUpdate;
using QUON.Resource;
using varn;

namespace Outpost;

/// <summary>Updates the running game's content to the newest version.</summary>
public static class GameUpdate
{
    private static bool isRunning, isRequested;

    /// <summary>Shows the loading screen, runs the client's update, and re-enters the game. A call during an update repeats it afterwards.</summary>
    public static async void Run()
    {
        isRequested = true;
        if (isRunning)
            return;
        isRunning = true;
        string code = GameVersion.GetProtoVersion();
        LoadingController.Instance?.Show(false, LoadingController.ELoadingType.StaticUI);
        while (isRequested)
        {
            isRequested = false;
            // The client lowers the priority when the update is done, which signals its end.
            App.LoadPriority = LoadPriority.High;
            Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate);
            await Await.Until(() => App.LoadPriority == LoadPriority.Low);
        }

        isRunning = false;
        // The new content may need new code, which takes effect in a new process only.
        if (GameVersion.GetProtoVersion() != code)
        {
            App.Restart();
            return;
        }

        // Loaded assets and pooled effects would keep their old version.
        ParticleResMgr.instance.ClearAllUseless();
        ResourceCore.GetInstance().CorvoPackage.ForceUnloadAllAssets();
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        GameStateManager.Instance.OnEnterGamePlaying();
    }

    /// <summary>The version check for a return to the login. The client asks the player to restart if there is a new version.</summary>
    public static void ReCheck()
    {
        // The check would replace the current step of a running update, which would then never finish.
        if (!isRunning)
            HotUpdateManager.Instance.ReCheckVersion();
    }
}
