using System.Text.Json;

namespace Builder;

/// <summary>
/// Says how the files below a path are packed. The rules of a package stand in "bundles.json" at its root; later ones count more.
/// Without a rule a folder is one bundle, shaders are one bundle together, and in "Main" the kinds BinaryData and Video are plain files.
/// </summary>
public sealed record BundleRule
{
    public const string FileName = "bundles.json";

    private static readonly JsonSerializerOptions options = new() { PropertyNameCaseInsensitive = true, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    /// <summary>A folder or a file.</summary>
    public string Path { get; init; } = "";

    /// <summary>Plain files instead of a bundle of assets.</summary>
    public bool? Raw { get; init; }

    /// <summary>Plain files that travel zipped.</summary>
    public bool? Zip { get; init; }

    /// <summary>Each file is a bundle of its own.</summary>
    public bool? Alone { get; init; }

    /// <summary>Comes with the application, too.</summary>
    public bool? BuiltIn { get; init; }

    /// <summary>The tags by which bundles are downloaded.</summary>
    public string[]? Tags { get; init; }

    public static BundleRule[] ReadAll(string path)
    {
        if (!File.Exists(path))
            return [];
        try
        {
            return JsonSerializer.Deserialize<BundleRule[]>(File.ReadAllText(path), options) ?? [];
        }
        catch (JsonException e)
        {
            throw new ContentException($"{path}: {e.Message}");
        }
    }

    /// <summary>Whether both have the same effect on a bundle.</summary>
    public bool IsLike(BundleRule other) =>
        (BuiltIn ?? false) == (other.BuiltIn ?? false) && (Tags ?? []).SequenceEqual(other.Tags ?? []);

    /// <summary>All rules that hold for a file, put together.</summary>
    public static BundleRule For(string file, IEnumerable<BundleRule> rules, BundleRule basis)
    {
        foreach (BundleRule rule in rules)
        {
            if (file == rule.Path || rule.Path.Length == 0 || file.StartsWith(rule.Path.TrimEnd('/') + '/', StringComparison.Ordinal))
            {
                basis = new BundleRule
                {
                    Raw = rule.Raw ?? basis.Raw,
                    Zip = rule.Zip ?? basis.Zip,
                    Alone = rule.Alone ?? basis.Alone,
                    BuiltIn = rule.BuiltIn ?? basis.BuiltIn,
                    Tags = rule.Tags ?? basis.Tags,
                };
            }
        }

        return basis;
    }
}
