using Engine.Application;
using QUON.Resource;

/// <summary>Where the client keeps its resources on this machine.</summary>
public static class ResourcePath
{
    private static string? s_PersistentDataPath, s_PersistentBundlePath, s_PersistentPreBundlePath, s_PersistentConfPath, m_StreamingAssetWWWPath;

    static ResourcePath() => App.Ended += static () =>
    {
        s_PersistentDataPath = s_PersistentBundlePath = s_PersistentPreBundlePath = s_PersistentConfPath = m_StreamingAssetWWWPath = null;
        OnAssetFileExist = null;
    };

    public delegate bool AssetFileExist(string path);

    /// <summary>Tells whether the application's package holds a file; set at the start.</summary>
    public static AssetFileExist? OnAssetFileExist { get; set; }

    public static string persistentDataPath => s_PersistentDataPath ??= ResourceHost.FindPersistentFolder();

    public static string persistentBundlePath => s_PersistentBundlePath ??= $"{persistentDataPath}/{ResourceConst.BundleFolder}";

    public static string persistentPreBundlePath => s_PersistentPreBundlePath ??= $"{persistentDataPath}/{ResourceConst.PreBundleFolder}";

    public static string persistentConfPath => s_PersistentConfPath ??= $"{persistentBundlePath}/{ResourceConst.ConfFolder}";

    /// <summary>The files of the application's package, as an address with a slash at the end.</summary>
    public static string streamingAssetWWWPath => m_StreamingAssetWWWPath ??= $"{Folders.Streaming}/";

    public static string GetConfigZipPath => $"{persistentConfPath}/{ResourceConst.ConfigZipName}";
}
