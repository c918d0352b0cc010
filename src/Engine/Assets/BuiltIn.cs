using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>The assets in the application's "resources" folder, named by path without extension. Main thread only.</summary>
public static class BuiltIn
{
    /// <summary>Loads a built-in asset; null if it is missing, broken or of another type. The instance is cached and shared by all callers.</summary>
    public static T? Load<T>(string name) where T : EngineObject
    {
        ArgumentNullException.ThrowIfNull(name);
        return (T?)Module<AssetStore>.Current.BuiltIns.Load(typeof(T), name);
    }

    /// <summary>Loads all assets of a type in a folder and its subfolders. Bypasses the cache: the caller owns the new instances.</summary>
    public static T[] LoadAll<T>(string folder) where T : EngineObject
    {
        ArgumentNullException.ThrowIfNull(folder);
        return [.. Module<AssetStore>.Current.BuiltIns.LoadAll<T>(folder)];
    }
}
