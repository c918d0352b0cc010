using Engine.Application;
using QUON.Resource;

/// <summary>Where the client keeps its resources on this machine.</summary>
public static class ResourcePath
{
    private static string? cachedPersistentDataPath, cachedPersistentBundlePath, cachedPersistentPreBundlePath;
    private static string? cachedPersistentConfPath, cachedStreamingAssetWWWPath;

    static ResourcePath() => App.Ended += static () =>
    {
        cachedPersistentDataPath = cachedPersistentBundlePath = cachedPersistentPreBundlePath = cachedPersistentConfPath = cachedStreamingAssetWWWPath = null;
        OnAssetFileExist = null;
    };

    public delegate bool AssetFileExist(string path);

    /// <summary>Checks whether a file shipped with the application. Set during startup.</summary>
    public static AssetFileExist? OnAssetFileExist { get; set; }

    public static string persistentDataPath => cachedPersistentDataPath ??= Folders.Persistent;

    public static string persistentBundlePath => cachedPersistentBundlePath ??= $"{persistentDataPath}/{ResourceConst.BundleFolder}";

    public static string persistentPreBundlePath => cachedPersistentPreBundlePath ??= $"{persistentDataPath}/{ResourceConst.PreBundleFolder}";

    public static string persistentConfPath => cachedPersistentConfPath ??= $"{persistentBundlePath}/{ResourceConst.ConfFolder}";

    /// <summary>The location of the built-in files, for web requests, with a trailing slash.</summary>
    public static string streamingAssetWWWPath => cachedStreamingAssetWWWPath ??= $"{Folders.Streaming}/";

    public static string GetConfigZipPath => $"{persistentConfPath}/{ResourceConst.ConfigZipName}";
}
