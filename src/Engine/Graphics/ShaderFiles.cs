using System.Text;
using System.Text.Json;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>Reads shader files and the GLSL beside them.</summary>
internal static class ShaderFiles
{
    private const int MostKeywords = 64;
    private const string EngineFile = "engine.glsl";

    private static readonly string engineText = ReadEngineText();

    public static (JsonElement Root, ShaderPass[] Passes) Decode(AssetFile file)
    {
        JsonElement root = JsonDocument.Parse(file.Bytes).RootElement;
        var texts = new Dictionary<string, string>();
        return (root, [.. root.GetProperty("passes").EnumerateArray().Select(pass => Pass(file, pass, texts))]);
    }

    public static Shader Make(AssetFile file, (JsonElement Root, ShaderPass[] Passes) decoded)
    {
        JsonElement root = decoded.Root;
        var shader = new Shader(root.GetProperty("name").GetString()!, decoded.Passes)
        {
            Queue = root.TryGetProperty("queue", out JsonElement queue) ? queue.GetInt32() : 2000,
            Keywords = Texts(root, "keywords"),
            Defines = Texts(root, "define"),
        };
        if (shader.Keywords.Length > MostKeywords)
            throw new InvalidDataException($"A shader has at most {MostKeywords} keywords.");
        if (root.TryGetProperty("properties", out JsonElement properties))
        {
            foreach (JsonProperty property in properties.EnumerateObject())
                MaterialFiles.SetValue(shader.Defaults, file, property.Name, property.Value);
        }

        shader.PerInstance = InstanceProperty.Lay(Texts(root, "perInstance"), shader.Defaults);
        return shader;
    }

    private static ShaderPass Pass(AssetFile file, JsonElement pass, Dictionary<string, string> texts)
    {
        bool isOpaque = Text(pass, "blend", "off") == "off";
        var state = new PassState(
            Choose<Blend>(pass, "blend", Blend.Off),
            Choose<Cull>(pass, "cull", Cull.Back),
            Choose<DepthTest>(pass, "depthTest", DepthTest.LessEqual),
            pass.TryGetProperty("depthWrite", out JsonElement writes) ? writes.GetBoolean() : isOpaque,
            !pass.TryGetProperty("colorWrite", out JsonElement colors) || colors.GetBoolean());
        return new(Text(pass, "tag", "SRPDefaultUnlit"), state, Source(file, Text(pass, "vertex", ""), texts), Source(file, Text(pass, "fragment", ""), texts));
    }

    /// <summary>A GLSL file with those that it includes put in.</summary>
    private static string Source(AssetFile file, string name, Dictionary<string, string> texts)
    {
        if (name == EngineFile)
            return engineText;
        if (texts.TryGetValue(name, out string? known))
            return known;
        texts[name] = "";
        byte[] bytes = file.Read(name) ?? throw new FileNotFoundException($"There is no \"{name}\" beside it.");
        var whole = new StringBuilder();
        int number = 0;
        foreach (string line in Encoding.UTF8.GetString(bytes).Split('\n'))
        {
            number++;
            string start = line.TrimStart();
            if (start.StartsWith("#include", StringComparison.Ordinal))
                whole.Append(Source(file, start["#include".Length..].Trim(' ', '\t', '\r', '"'), texts)).Append("\n#line ").Append(number + 1).Append('\n');
            else if (!start.StartsWith("#version", StringComparison.Ordinal))
                whole.Append(line).Append('\n');
            else
                whole.Append('\n');
        }

        return texts[name] = whole.ToString();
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

    private static string ReadEngineText()
    {
        using Stream stream = typeof(ShaderFiles).Assembly.GetManifestResourceStream(EngineFile)!;
        return new StreamReader(stream).ReadToEnd();
    }
}
