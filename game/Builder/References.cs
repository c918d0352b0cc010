using System.Text.Json;
using Builder.Models;
using Engine.Hosting;

namespace Builder;

/// <summary>Finds the files that a file references, with the engine's own lookup rules.</summary>
internal sealed class References
{
    private readonly HashSet<SourceFile> rawFiles;
    private readonly List<string> warnings;
    private readonly FileNames names;
    private readonly Dictionary<string, SourceFile> shaders = [];
    private readonly Dictionary<SourceFile, HashSet<SourceFile>> found = [];

    public References(List<SourceFile> files, HashSet<SourceFile> rawFiles, List<string> warnings)
    {
        (this.rawFiles, this.warnings) = (rawFiles, warnings);
        names = new FileNames(files);
        foreach (SourceFile file in files.Where(file => file.Extension == ".shader"))
        {
            string name = ShaderName(file);
            if (!shaders.TryAdd(name, file))
                throw new ContentException($"{shaders[name].Path} and {file.Path} have the same \"name\", {name}: rename one of them.");
        }
    }

    public HashSet<SourceFile> Of(SourceFile file)
    {
        if (found.TryGetValue(file, out HashSet<SourceFile>? known))
            return known;
        found.Add(file, known = []);
        if (rawFiles.Contains(file) || !AssetFormats.IsDocument(file.Extension))
            return known;
        try
        {
            Collect(file, "", Parse(file), known);
        }
        // A string with half of a surrogate pair, such as an emoji that was cut in two.
        catch (InvalidOperationException e)
        {
            throw new ContentException($"{file.Path} has invalid text: {e.Message}");
        }

        return known;
    }

    private static string ShaderName(SourceFile file) =>
        Parse(file) is { ValueKind: JsonValueKind.Object } root && root.TryGetProperty("name", out JsonElement name) ? name.ToString()
        : throw new ContentException($"{file.Path} has no \"name\", by which materials refer to a shader.");

    private static JsonElement Parse(SourceFile file)
    {
        try
        {
            return JsonDocument.Parse(file.ReadJson()).RootElement;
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
            return isPart ? names.Find(file, text) : member == "shader" ? shaders.GetValueOrDefault(text) : null;
        }

        string name = text[1..].Split('#')[0];
        SourceFile? asset = names.Find(file, name);
        if (asset != null && !rawFiles.Contains(asset))
            return asset;
        warnings.Add($"{file.Path} refers to {text}, which is {(asset == null ? "not in the package" + Suggest(file, name) : "packed as a plain file")}.");
        return null;
    }

    /// <summary>Names the files that differ by extension only. A .model is one of them: the builder has replaced it with a template.</summary>
    private string Suggest(SourceFile from, string name)
    {
        string stem = Path.GetFileNameWithoutExtension(name);
        bool isModel = name.EndsWith(ModelRecipe.Extension, StringComparison.OrdinalIgnoreCase);
        string[] similar = [.. names.All.Where(other => other != from.Name && (!isModel || Path.GetExtension(other) == ".template")
            && Path.GetFileNameWithoutExtension(other).Equals(stem, StringComparison.OrdinalIgnoreCase))];
        return similar.Length > 0 ? $"; use @{string.Join(" or @", similar)}" : "";
    }
}
