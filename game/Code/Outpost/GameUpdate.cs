using Engine.Application;
using QUON.Resource;
using varn;

namespace Outpost;

/// <summary>Updates the running game's content to the newest version.</summary>
public static class GameUpdate
{
    /// <summary>Shows the loading screen, runs the client's update, and re-enters the game.</summary>
    public static async void Run()
    {
        LoadingController.Instance?.Show(false, LoadingController.ELoadingType.StaticUI);
        // The client lowers the priority when the update is done, which signals its end.
        App.LoadPriority = LoadPriority.High;
        Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate);
        await Await.Until(() => App.LoadPriority == LoadPriority.Low);
        // Loaded assets and pooled effects would keep their old version.
        ParticleResMgr.instance.ClearAllUseless();
        ResourceCore.GetInstance().CorvoPackage.ForceUnloadAllAssets();
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        GameStateManager.Instance.OnEnterGamePlaying();
    }
}
