using Engine.Scene;

namespace Engine.Assets;

/// <summary>Gives back what loaded assets hold.</summary>
public static class LoadedAssets
{
    /// <summary>Destroys one asset at once.</summary>
    public static void Unload(EngineObject? asset) { }

    /// <summary>Frees the memory of all assets that nothing reaches any more.</summary>
    public static void UnloadUnused() { }
}
