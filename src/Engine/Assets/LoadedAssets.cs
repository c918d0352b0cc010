using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Releases the memory of loaded assets.</summary>
public static class LoadedAssets
{
    /// <summary>Destroys an asset immediately; null is ignored. Logs an error for a component, or a scene object that is not a template.</summary>
    public static void Unload(EngineObject? asset)
    {
        if (asset is Component or SceneObject { IsTemplate: false })
            Log.Error($"{asset} is not an asset: destroy it instead.", asset);
        else
            EngineObject.DestroyNow(asset);
    }

    /// <summary>Frees unreferenced assets by running a full, blocking garbage collection.</summary>
    public static void UnloadUnused()
    {
        GC.Collect();
        // GPU and audio mixer resources are released by finalizers.
        GC.WaitForPendingFinalizers();
    }
}
