using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>The assets that came with the program, named by path without ending.</summary>
public static class BuiltIn
{
    /// <summary>One of them, kept for the next caller; null when there is none.</summary>
    public static T? Load<T>(string name) where T : EngineObject
    {
        ArgumentNullException.ThrowIfNull(name);
        return (T?)Module<AssetStore>.Current.BuiltIns.Load(typeof(T), name);
    }

    /// <summary>All of a type in a folder, read anew.</summary>
    public static T[] LoadAll<T>(string folder) where T : EngineObject
    {
        ArgumentNullException.ThrowIfNull(folder);
        return [.. Module<AssetStore>.Current.BuiltIns.LoadAll<T>(folder)];
    }
}
