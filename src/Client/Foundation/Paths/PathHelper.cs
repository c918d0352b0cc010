using Engine.Application;
using QUON.Resource;

namespace BrennAsset;

/// <summary>Builds asset addresses, and paths in the sandbox: the folder that holds everything the client downloads.</summary>
public static class PathHelper
{
    private static readonly Dictionary<(string Location, ResourceType Kind), string> addressKeys = [];
    private static string? sandboxPath;

    static PathHelper() => App.Ended += static () =>
    {
        sandboxPath = null;
        addressKeys.Clear();
    };

    public static string GetPersistentRootPath() => sandboxPath ??= $"{ResourcePath.persistentDataPath}/Sandbox";

    public static string MakePersistentLoadPath(string path) => $"{GetPersistentRootPath()}/{path}";

    public static string MakeStreamingLoadPath(string path) => $"{Folders.Streaming}/{path}";

    public static string ConvertToWWWPath(string path) => path;

    public static string GetRegularPath(string path) => path.Replace('\\', '/');

    /// <summary>The manifest address of a location, such as "Texture_ui/main" for "UI/Main.png". A full asset path is only lower-cased.</summary>
    public static string? GetAddressKey(string? location, ResourceType resType)
    {
        if (string.IsNullOrEmpty(location))
            return null;
        if (!addressKeys.TryGetValue((location, resType), out string? key))
            addressKeys.Add((location, resType), key = MakeAddressKey(location, resType));
        return key;
    }

    /// <summary>True if an untrusted string is a plain file name, which can't escape the folder it is joined to.</summary>
    internal static bool IsFileName(string name) =>
        name.Length > 0 && !name.AsSpan().ContainsAny('/', '\\', '\0') && !name.StartsWith("..", StringComparison.Ordinal) && name != ".";

    private static string MakeAddressKey(string location, ResourceType resType)
    {
        string kind = resType.ToString();
        if (location.Length > kind.Length && location[kind.Length] == '_' && location.StartsWith(kind, StringComparison.Ordinal))
            return location;
        string lower = location.ToLowerInvariant();
        if (lower.StartsWith("assets/", StringComparison.Ordinal))
            return lower;
        int dot = lower.LastIndexOf('.');
        return $"{kind}_{(dot > 0 ? lower.AsSpan(0, dot) : lower)}";
    }
}
