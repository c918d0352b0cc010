using System.Text.Json;
using System.Text.Json.Serialization;

namespace Builder;

/// <summary>
/// How the files below a path are packed. A package's rules are in "bundles.json" at its root; later rules override earlier ones.
/// By default all shaders share a bundle, any other file shares that of the one file that needs it, and in "Main" BinaryData and Video are raw files.
/// </summary>
public sealed record BundleRule
{
    public const string FileName = "bundles.json";

    private static readonly JsonSerializerOptions options =
        new()
        {
            PropertyNameCaseInsensitive = true,
            ReadCommentHandling = JsonCommentHandling.Skip,
            AllowTrailingCommas = true,
            RespectNullableAnnotations = true,
            UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        };

    /// <summary>The folder or file that the rule applies to.</summary>
    public string Path { get; init; } = "";

    /// <summary>Ships each file as a raw file, not inside an asset bundle.</summary>
    public bool? Raw { get; init; }

    /// <summary>Zips raw files for the download.</summary>
    public bool? Zip { get; init; }

    /// <summary>Makes each file a bundle of its own, or with false the folder a single one.</summary>
    public bool? Alone { get; init; }

    /// <summary>Also ships the bundle with the client.</summary>
    public bool? BuiltIn { get; init; }

    /// <summary>The tags by which bundles are downloaded.</summary>
    public string[]? Tags { get; init; }

    public static BundleRule[] ReadAll(string path)
    {
        if (!File.Exists(path))
            return [];
        try
        {
            return [.. (JsonSerializer.Deserialize<BundleRule?[]>(File.ReadAllText(path), options) ?? []).OfType<BundleRule>()];
        }
        catch (JsonException e)
        {
            throw ContentException.Of(path, e, "is not a valid list of rules");
        }
    }

    public bool AppliesTo(string file) => file == Path || Path.Length == 0 || file.StartsWith(Path.TrimEnd('/') + '/', StringComparison.Ordinal);

    /// <summary>The tags and whether the bundle is built in: files that share one should agree on them.</summary>
    public string Shipping => $"{BuiltIn == true} {string.Join(' ', Tags ?? [])}";

    /// <summary>Merges all rules that apply to a file over the defaults in <paramref name="basis"/>.</summary>
    public static BundleRule For(string file, IEnumerable<BundleRule> rules, BundleRule basis)
    {
        foreach (BundleRule rule in rules)
        {
            if (rule.AppliesTo(file))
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
