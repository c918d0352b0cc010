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

    public static void DestroyAll()
    {
        // Indexed loop: a manager's Destroy may use another manager, which recreates that one and appends it to the list.
        for (int i = 0; i < managers.Count; i++)
            managers[i].Destroy();
        CommonDataSDKLog.Log(TAG, "DestroyAll" + managers.Count);
        managers.Clear();
    }
}
