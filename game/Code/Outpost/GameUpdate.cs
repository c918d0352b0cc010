using Engine.Application;
using QUON.HotUpdate;
using QUON.Resource;
using varn;

namespace Outpost;

/// <summary>Updates the running game's content to the newest version.</summary>
public static class GameUpdate
{
    private static bool isRunning, isRequested;

    /// <summary>
    /// Shows the loading screen, runs the client's update, and re-enters the game, or asks the player to restart it if its code has changed.
    /// A call during an update repeats it afterwards.
    /// </summary>
    public static async void Run()
    {
        isRequested = true;
        if (isRunning)
            return;
        isRunning = true;
        string[] code = CodeHashes();
        LoadingController.Instance?.Show(false, LoadingController.ELoadingType.StaticUI);
        while (isRequested)
        {
            isRequested = false;
            // The client lowers the priority when the update is done, which signals its end.
            App.LoadPriority = LoadPriority.High;
            // The progress would also count what has been downloaded since the start.
            UpdateUIController.instance!.ClearAllDownLoaderMgrData();
            Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate);
            await Await.Until(() => App.LoadPriority == LoadPriority.Low);
        }

        if (!CodeHashes().SequenceEqual(code))
        {
            // Only a new process can load the new code, which the content may need. Until then no other update may enter the game.
            UpdateUIController.instance!.ShowMessage(UpdateControlState.CC_RestartApp, (Action)App.Restart);
            return;
        }

        isRunning = false;
        // Loaded assets and pooled effects would keep their old version.
        ParticleResMgr.instance.ClearAllUseless();
        ResourceCore.GetInstance().CorvoPackage.ForceUnloadAllAssets();
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        // The update may have come during a pause, whose menu is gone now.
        Time.Scale = 1;
        GameStateManager.Instance.OnEnterGamePlaying();
    }

    /// <summary>The version check for a return to the login. The client asks the player to restart if there is a new version.</summary>
    public static void ReCheck()
    {
        // The check would replace the current step of a running update, which would then never finish.
        if (!isRunning)
            HotUpdateManager.Instance.ReCheckVersion();
    }

    /// <summary>The hashes of the game's assemblies in the installed version.</summary>
    private static string[] CodeHashes() => [.. ResourceCore.GetInstance().MainPackage.GetManifest()!.BundleList
        .Where(static bundle => bundle.BundleName.EndsWith("_dll.bytes")).Select(static bundle => bundle.FileHash)];
}
