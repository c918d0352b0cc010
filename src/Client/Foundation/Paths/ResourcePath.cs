using Engine.Application;
using QUON.Resource;

/// <summary>Where the client keeps its resources on this machine.</summary>
public static class ResourcePath
{
    static ResourcePath() => App.Ended += static () => OnAssetFileExist = null;

    public delegate bool AssetFileExist(string path);

    /// <summary>Checks whether a file shipped with the application. Set during startup.</summary>
    public static AssetFileExist? OnAssetFileExist { get; set; }

    public static string persistentDataPath => Folders.Persistent;

    public static string persistentBundlePath => $"{persistentDataPath}/{ResourceConst.BundleFolder}";

    public static string persistentPreBundlePath => $"{persistentDataPath}/{ResourceConst.PreBundleFolder}";

    public static string persistentConfPath => $"{persistentBundlePath}/{ResourceConst.ConfFolder}";

    /// <summary>The location of the built-in files, for web requests, with a trailing slash.</summary>
    public static string streamingAssetWWWPath => $"{Folders.Streaming}/";

    public static string GetConfigZipPath => $"{persistentConfPath}/{ResourceConst.ConfigZipName}";
}
