using Engine.Application;

/// <summary>Remembers which files came with the application.</summary>
public static class StreamingAssetsHelper
{
    private static readonly Dictionary<string, bool> _cacheData = [];

    static StreamingAssetsHelper() => App.Ended += _cacheData.Clear;

    /// <summary>Whether the application's package holds a file. The native side is asked once.</summary>
    public static bool FileExists(string path)
    {
        if (!_cacheData.TryGetValue(path, out bool exists))
            _cacheData.Add(path, exists = PluginTool.instance.AssetFileExist(path));
        return exists;
    }
}
