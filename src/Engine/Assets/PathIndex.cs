namespace Engine.Assets;

/// <summary>Finds paths by what people write.</summary>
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

    /// <summary>The exact path, else one that differs by case, else one whose file name it is.</summary>
    public string? Find(string name) => Find(name, Likeness.Exact) ?? Find(name, Likeness.AnyCase) ?? Find(name, Likeness.FileName);

    public string? Find(string name, Likeness likeness) => likeness switch
    {
        Likeness.Exact => exact.TryGetValue(name, out string? same) ? same : null,
        Likeness.AnyCase => anyCase.GetValueOrDefault(name),
        _ => fileNames.GetValueOrDefault(name),
    };
}

/// <summary>How well a name fits a path.</summary>
internal enum Likeness
{
    Exact,
    AnyCase,
    FileName,
}
