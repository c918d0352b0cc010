namespace Engine.Assets;

/// <summary>Looks up a source's files by path or by file name, ignoring case.</summary>
internal sealed class PathIndex
{
    private readonly Dictionary<string, string> byPath = new(StringComparer.OrdinalIgnoreCase), byName = new(StringComparer.OrdinalIgnoreCase);

    public PathIndex(IReadOnlyList<string> paths)
    {
        Paths = paths;
        foreach (string path in paths)
        {
            byPath.TryAdd(path, path);
            byName.TryAdd(path[(path.LastIndexOf('/') + 1)..], path);
        }
    }

    public IReadOnlyList<string> Paths { get; }

    /// <summary>Finds a file by its path, or else by its bare name; null if none matches.</summary>
    public string? Find(string name) => FindPath(name) ?? FindName(name);

    public string? FindPath(string path) => byPath.GetValueOrDefault(path);

    public string? FindName(string fileName) => byName.GetValueOrDefault(fileName);
}
