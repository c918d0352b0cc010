using Engine.Application;
using QUON.Resource;

namespace BrennAsset;

/// <summary>Paths of the sandbox, in which everything lies that the client downloads, and the keys by which assets are asked for.</summary>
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

    /// <summary>"Texture_ui/main" for "UI/Main.png"; a full asset path stays one, in lower case.</summary>
    public static string? GetAddressKey(string? location, ResourceType resType)
    {
        if (string.IsNullOrEmpty(location))
            return null;
        if (!addressKeys.TryGetValue((location, resType), out string? key))
            addressKeys.Add((location, resType), key = MakeAddressKey(location, resType));
        return key;
    }

    /// <summary>Whether a text from outside is a plain name: joined to a folder it must not lead out of it.</summary>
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
