using Engine.Application;

namespace Open.Tools.Manager;

/// <summary>Holds the game's callbacks for network changes.</summary>
public class NetworkListenerManager
{
    private static NetworkListenerManager? current;

    static NetworkListenerManager() => App.Ended += static () => current = null;

    public static NetworkListenerManager Instance => current ??= new NetworkListenerManager();

    /// <summary>The callbacks in order of registration; null if there are none.</summary>
    public Action<bool, KXNetWorkType>? NetTypeCallback { get; set; }
}
