using System.Text.Json;

namespace Builder;

/// <summary>Finds the files that a file references, with the engine's own lookup rules.</summary>
internal sealed class References
{
    private static readonly HashSet<string> documents =
        [".template", ".scene", ".data", ".texture", ".sprites", ".material", ".shader", ".shadervariants", ".clip", ".controller", ".pipeline", ".mixer"];

    private readonly Dictionary<SourceFile, PlannedBundle> bundles;
    private readonly List<string> warnings;
    private readonly Dictionary<string, SourceFile> byPath = new(StringComparer.OrdinalIgnoreCase);
    private readonly ILookup<string, SourceFile> byName;
    private readonly Dictionary<string, SourceFile> shaders = [];
    private readonly Dictionary<SourceFile, HashSet<SourceFile>> found = [];

    public References(List<SourceFile> files, Dictionary<SourceFile, PlannedBundle> bundles, List<string> warnings)
    {
        (this.bundles, this.warnings) = (bundles, warnings);
        byName = files.ToLookup(file => file.Name, StringComparer.OrdinalIgnoreCase);
        foreach (SourceFile file in files)
        {
            if (!byPath.TryAdd(file.Path, file))
                throw new ContentException($"{byPath[file.Path].Path} and {file.Path} differ by case only.");
            if (file.Extension == ".shader" && Parse(file).TryGetProperty("name", out JsonElement name))
                shaders[name.ToString()] = file;
        }
    }

    public HashSet<SourceFile> Of(SourceFile file)
    {
        if (found.TryGetValue(file, out HashSet<SourceFile>? known))
            return known;
        found.Add(file, known = []);
        if (!bundles[file].IsRaw && documents.Contains(file.Extension))
            Collect(file, "", Parse(file), known);
        return known;
    }

    private static JsonElement Parse(SourceFile file)
    {
        try
        {
            // Some editors begin a file with a byte order mark.
            ReadOnlyMemory<byte> bytes = file.Read();
            return JsonDocument.Parse(bytes.Span.StartsWith("\uFEFF"u8) ? bytes[3..] : bytes).RootElement;
        }
        catch (JsonException e)
        {
            throw ContentException.Of(file.Path, e);
        }
    }

    private void Collect(SourceFile file, string member, JsonElement value, HashSet<SourceFile> into)
    {
        switch (value.ValueKind)
        {
            case JsonValueKind.Array:
                foreach (JsonElement item in value.EnumerateArray())
                    Collect(file, member, item, into);
                break;
            case JsonValueKind.Object:
                foreach (JsonProperty property in value.EnumerateObject())
                    Collect(file, property.Name, property.Value, into);
                break;
            case JsonValueKind.String:
                if (Find(file, member, value.GetString()!) is { } needed && needed != file)
                    into.Add(needed);
                break;
        }
    }

    private SourceFile? Find(SourceFile file, string member, string text)
    {
        if (text is not ['@', _, ..])
        {
            bool isPart = file.Extension == ".shader" && member is "vertex" or "fragment";
            return isPart ? Find(file, text) : member == "shader" ? shaders.GetValueOrDefault(text) : null;
        }

        SourceFile? asset = Find(file, text[1..].Split('#')[0]);
        if (asset != null && !bundles[asset].IsRaw)
            return asset;
        warnings.Add(
            asset == null ? $"{file.Path} refers to {text}, which is not in the package." : $"{file.Path} refers to {text}, which is packed as a plain file.");
        return null;
    }

    /// <summary>Looks a reference up by path, ignoring case, or else by file name, preferring the same bundle.</summary>
    private SourceFile? Find(SourceFile from, string name) =>
        byPath.GetValueOrDefault(name) ?? byName[name].OrderBy(file => bundles[file] != bundles[from]).FirstOrDefault();
}
