using Engine.Scene;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>The registry of receivers for native calls, keyed by the names of their scene objects.</summary>
public sealed class ORVKFunCallbackManager
{
    public const string TAG = "ORVKFunCallbackManager";

    private readonly Lock gate = new();
    private readonly Dictionary<string, ORVKFunCallbackEntry> callbacks = [];

    /// <summary>Registers a receiver. An earlier one with the same name keeps its handler component but can no longer be unregistered.</summary>
    public void register(ORVKFunCallback? callback)
    {
        SceneObject? target = callback?.getSceneObject();
        if (target == null)
            return;
        var entry = new ORVKFunCallbackEntry(callback!);
        entry.require();
        lock (gate)
            callbacks[target.Name] = entry;
    }

    /// <summary>Unregisters a receiver and destroys its scene object.</summary>
    public void unRegister(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return;
        ORVKFunCallbackEntry? entry;
        lock (gate)
            callbacks.Remove(name, out entry);
        entry?.release();
    }
}
