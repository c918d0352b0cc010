using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>All managers of the SDK, in the order of their first use.</summary>
public static class Managers
{
    private const string TAG = nameof(Managers);
    private const int MaxDestroyed = 1000;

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

    /// <summary>Destroys all managers, including those that are created meanwhile because a manager's <c>Destroy</c> uses them.</summary>
    public static void DestroyAll()
    {
        int destroyed = 0;
        for (; managers.Count > 0 && destroyed < MaxDestroyed; destroyed++)
        {
            IManager manager = managers[0];
            managers.RemoveAt(0);
            Callbacks.Run(static manager => manager.Destroy(), manager);
            (manager as IDroppable)?.SetDrity();
        }

        if (destroyed == MaxDestroyed)
            Log.Error($"{managers[0].GetType()} is created again whenever the managers are destroyed. It stays: don't use managers in Destroy.");
        CommonDataSDKLog.Log(TAG, "DestroyAll" + destroyed);
    }
}
