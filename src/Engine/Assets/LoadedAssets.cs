using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Gives back what loaded assets hold.</summary>
public static class LoadedAssets
{
    /// <summary>Destroys one asset at once.</summary>
    public static void Unload(EngineObject? asset)
    {
        if (asset is Component or SceneObject { IsTemplate: false })
            Log.Error($"{asset} is no asset: destroy it instead.", asset);
        else
            EngineObject.DestroyNow(asset);
    }

    /// <summary>Frees the memory of all assets that nothing reaches any more.</summary>
    public static void UnloadUnused()
    {
        GC.Collect();
        // What they hold on the graphics card and in the mixer is given back by their finalisers.
        GC.WaitForPendingFinalizers();
    }
}
