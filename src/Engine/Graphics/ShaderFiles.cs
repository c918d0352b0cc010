using System.Text.Json;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>Reads .shader files and the GLSL sources that they name.</summary>
internal static class ShaderFiles
{
    private const int MaxKeywords = 64;
    private const int MaxCopies = 256;

    public static (JsonElement Root, ShaderPass[] Passes) Decode(AssetFile file, JsonElement root) =>
        (root, [.. root.GetProperty("passes").EnumerateArray().Select(pass => Pass(file, pass))]);

    public static Shader Make(AssetFile file, (JsonElement Root, ShaderPass[] Passes) decoded)
    {
        JsonElement root = decoded.Root;
        file.ExpectOnly(root, "name", "queue", "properties", "keywords", "define", "perInstance", "passes");
        var shader = new Shader(root.GetProperty("name").GetString()!, decoded.Passes)
        {
            Queue = root.TryGetProperty("queue", out JsonElement queue) ? queue.GetInt32() : 2000,
            Keywords = Texts(root, "keywords"),
            Defines = Texts(root, "define"),
        };
        if (shader.Keywords.Length > MaxKeywords)
            throw new InvalidDataException($"A shader has at most {MaxKeywords} keywords.");
        if (root.TryGetProperty("properties", out JsonElement properties))
        {
            foreach (JsonProperty property in properties.EnumerateObject())
                MaterialFiles.SetValue(shader.Defaults, file, property.Name, property.Value);
        }

        shader.PerInstance = InstanceProperty.Layout(Texts(root, "perInstance"), shader.Defaults);
        return shader;
    }

    private static ShaderPass Pass(AssetFile file, JsonElement pass)
    {
        file.ExpectOnly(pass, "tag", "vertex", "fragment", "blend", "cull", "depthTest", "depthWrite", "colorWrite", "copies");
        bool isOpaque = Text(pass, "blend", "off") == "off";
        var state = new PassState(
            Choose<Blend>(pass, "blend", Blend.Off),
            Choose<Cull>(pass, "cull", Cull.Back),
            Choose<DepthTest>(pass, "depthTest", DepthTest.LessEqual),
            pass.TryGetProperty("depthWrite", out JsonElement writes) ? writes.GetBoolean() : isOpaque,
            !pass.TryGetProperty("colorWrite", out JsonElement colors) || colors.GetBoolean());
        string vertex = ShaderSource.Read(file, Text(pass, "vertex", "")), fragment = ShaderSource.Read(file, Text(pass, "fragment", ""));
        int copies = pass.TryGetProperty("copies", out JsonElement count) ? count.GetInt32() : 1;
        if (copies is < 1 or > MaxCopies)
            throw new InvalidDataException($"\"copies\" can't be {copies}: it must be 1 to {MaxCopies}.");
        return new(Text(pass, "tag", "SRPDefaultUnlit"), state, vertex, fragment) { Copies = copies };
    }

    private static T Choose<T>(JsonElement pass, string name, T missing) where T : struct, Enum
    {
        string text = Text(pass, name, "");
        return text.Length == 0 ? missing
            : Enum.TryParse(text, ignoreCase: true, out T value) ? value
            : throw new InvalidDataException($"\"{name}\" can't be \"{text}\": there are {string.Join(", ", Enum.GetNames<T>()).ToLowerInvariant()}.");
    }

    private static string Text(JsonElement element, string name, string missing) =>
        element.TryGetProperty(name, out JsonElement value) ? value.GetString() ?? missing : missing;

    private static string[] Texts(JsonElement element, string name) =>
        element.TryGetProperty(name, out JsonElement values) ? [.. values.EnumerateArray().Select(value => value.GetString()!)] : [];
}
