using Engine.Application;

namespace Open.Tools.Manager;

/// <summary>Who wants to hear of changes of the network.</summary>
public class NetworkListenerManager
{
    private static NetworkListenerManager? current;

    static NetworkListenerManager() => App.Ended += static () => current = null;

    public static NetworkListenerManager Instance => current ??= new NetworkListenerManager();

    /// <summary>All callbacks in the order in which they came; null without one.</summary>
    public Action<bool, KXNetWorkType>? NetTypeCallback { get; set; }
}
