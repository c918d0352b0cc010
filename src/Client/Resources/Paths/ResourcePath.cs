using Engine.Application;
using QUON.Resource;

/// <summary>Where the client keeps its resources on this machine.</summary>
public static class ResourcePath
{
    private static string? cachedPersistentDataPath, cachedPersistentBundlePath, cachedPersistentPreBundlePath, cachedPersistentConfPath, cachedStreamingAssetWWWPath;

    static ResourcePath() => App.Ended += static () =>
    {
        cachedPersistentDataPath = cachedPersistentBundlePath = cachedPersistentPreBundlePath = cachedPersistentConfPath = cachedStreamingAssetWWWPath = null;
        OnAssetFileExist = null;
    };

    public delegate bool AssetFileExist(string path);

    /// <summary>Tells whether the application's package holds a file; set at the start.</summary>
    public static AssetFileExist? OnAssetFileExist { get; set; }

    public static string persistentDataPath => cachedPersistentDataPath ??= ResourceHost.FindPersistentFolder();

    public static string persistentBundlePath => cachedPersistentBundlePath ??= $"{persistentDataPath}/{ResourceConst.BundleFolder}";

    public static string persistentPreBundlePath => cachedPersistentPreBundlePath ??= $"{persistentDataPath}/{ResourceConst.PreBundleFolder}";

    public static string persistentConfPath => cachedPersistentConfPath ??= $"{persistentBundlePath}/{ResourceConst.ConfFolder}";

    /// <summary>The files of the application's package, as an address with a slash at the end.</summary>
    public static string streamingAssetWWWPath => cachedStreamingAssetWWWPath ??= $"{Folders.Streaming}/";

    public static string GetConfigZipPath => $"{persistentConfPath}/{ResourceConst.ConfigZipName}";
}
