using Engine.Application;
using QUON.Resource;
using varn;

namespace Outpost;

/// <summary>Brings the running game to the newest version.</summary>
public static class GameUpdate
{
    /// <summary>Leaves the game for the loading screen, and comes back when the client has fetched everything.</summary>
    public static async void Run()
    {
        LoadingController.Instance?.Show(false, LoadingController.ELoadingType.StaticUI);
        // The client lowers the priority again when it is done.
        App.LoadPriority = LoadPriority.High;
        Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate);
        await Await.Until(() => App.LoadPriority == LoadPriority.Low);
        // What stays loaded would stay as it was, and some pools keep things for the next time.
        ParticleResMgr.instance.ClearAllUseless();
        ResourceCore.GetInstance().CorvoPackage.ForceUnloadAllAssets();
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        GameStateManager.Instance.OnEnterGamePlaying();
    }
}
