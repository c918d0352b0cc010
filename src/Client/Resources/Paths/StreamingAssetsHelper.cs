using Engine.Application;

/// <summary>Caches which files shipped with the application.</summary>
public static class StreamingAssetsHelper
{
    private static readonly Dictionary<string, bool> _cacheData = [];

    static StreamingAssetsHelper() => App.Ended += _cacheData.Clear;

    /// <summary>True if the file shipped with the application. The native plugin is called once per path.</summary>
    public static bool FileExists(string path)
    {
        if (!_cacheData.TryGetValue(path, out bool exists))
            _cacheData.Add(path, exists = PluginTool.instance.AssetFileExist(path));
        return exists;
    }
}
