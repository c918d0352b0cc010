using Engine.Application;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>All managers of the SDK, in the order of their first use.</summary>
public static class Managers
{
    private const string TAG = nameof(Managers);
    private const int MaxDestroyed = 1000;

    private static readonly List<IManager> managers = [];
    private static int lastRound;
    private static bool isDestroying;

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
        int round = ++lastRound, destroyed = 0;
        isDestroying = true;
        // A nested call destroys the rest. What is registered after it belongs to the next user.
        while (round == lastRound && managers.Count > 0)
        {
            if (destroyed == MaxDestroyed)
            {
                Log.Error($"{managers[0].GetType()} is created again whenever the managers are destroyed. It stays: don't use managers in Destroy.");
                break;
            }

            IManager manager = managers[0];
            managers.RemoveAt(0);
            destroyed++;
            Callbacks.Run(static manager => manager.Destroy(), manager);
            (manager as IDroppable)?.SetDrity();
        }

        isDestroying &= round != lastRound;
        CommonDataSDKLog.Log(TAG, "DestroyAll" + destroyed);
    }

    /// <summary>Ends the last user's managers first if one of them starts the SDK for the next user in its <c>Destroy</c>.</summary>
    internal static void FinishDestroying()
    {
        if (isDestroying)
            DestroyAll();
    }
}
