namespace Engine.Assets;

/// <summary>Looks up a source's files by exact path, case-insensitive path or file name.</summary>
internal sealed class PathIndex
{
    private readonly HashSet<string> exact;
    private readonly Dictionary<string, string> anyCase = new(StringComparer.OrdinalIgnoreCase), fileNames = new(StringComparer.OrdinalIgnoreCase);

    public PathIndex(IReadOnlyList<string> paths)
    {
        Paths = paths;
        exact = [.. paths];
        foreach (string path in paths)
        {
            anyCase.TryAdd(path, path);
            fileNames.TryAdd(path[(path.LastIndexOf('/') + 1)..], path);
        }
    }

    public IReadOnlyList<string> Paths { get; }

    /// <summary>Tries an exact match, then a case-insensitive one, then the bare file name; null if none matches.</summary>
    public string? Find(string name) => Find(name, PathMatch.Exact) ?? Find(name, PathMatch.AnyCase) ?? Find(name, PathMatch.FileName);

    public string? Find(string name, PathMatch match) => match switch
    {
        PathMatch.Exact => exact.TryGetValue(name, out string? same) ? same : null,
        PathMatch.AnyCase => anyCase.GetValueOrDefault(name),
        _ => fileNames.GetValueOrDefault(name),
    };
}

/// <summary>How closely a name must match a path, strictest first.</summary>
internal enum PathMatch
{
    Exact,
    AnyCase,
    FileName,
}
