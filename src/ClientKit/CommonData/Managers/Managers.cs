using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>All managers of the SDK, in the order of their first use.</summary>
public static class Managers
{
    private const string TAG = nameof(Managers);

    private static readonly List<IManager> managers = [];

    static Managers() => App.Ended += DestroyAll;

    /// <summary>Registers a manager. A second one of the same type is logged and ignored.</summary>
    public static void Reisgter(IManager manager)
    {
        if (managers.Exists(known => known.GetType() == manager.GetType()))
            CommonDataSDKLog.Error(TAG, $"RegisterManagers,duplicate {manager.GetType()}");
        else
            managers.Add(manager);
    }

    /// <summary>Destroys all managers. Those that are created meanwhile, because a manager's <c>Destroy</c> uses them, serve the next user.</summary>
    public static void DestroyAll()
    {
        IManager[] all = [.. managers];
        managers.Clear();
        foreach (IManager manager in all)
            Callbacks.Run(manager.Destroy);
        CommonDataSDKLog.Log(TAG, "DestroyAll" + all.Length);
    }
}
