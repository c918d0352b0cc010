using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>All managers of the SDK, in the order of their first use.</summary>
public static class Managers
{
    private const string TAG = nameof(Managers);

    private static readonly List<IManager> managers = [];

    static Managers() => App.Ended += DestroyAll;

    /// <summary>Enters a manager, one of each class.</summary>
    public static void Reisgter(IManager manager)
    {
        if (managers.Exists(known => known.GetType() == manager.GetType()))
            CommonDataSDKLog.Error(TAG, $"RegisterManagers,duplicate {manager.GetType()}");
        else
            managers.Add(manager);
    }

    public static void DestroyAll()
    {
        // By index: one that uses another in its end may bring that one back, at the end of the list.
        for (int i = 0; i < managers.Count; i++)
            managers[i].Destroy();
        CommonDataSDKLog.Log(TAG, "DestroyAll" + managers.Count);
        managers.Clear();
    }
}
