using System.Text;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>
/// Assembles the GLSL of one shader stage. A name is looked up in the content first, then among the engine's shader files;
/// each file is included once.
/// </summary>
internal sealed class ShaderSource
{
    private const string EngineFile = "engine.glsl", BuiltInFolder = "shaders/", Include = "#include";

    // Every include is expanded anew, so files that each include the next one twice double the text at each level.
    private const int MaxLength = 1 << 22;

    private static readonly string engineText = ReadEngineText();

    private readonly AssetFile shader;
    private readonly Dictionary<string, int> guardsByText = [];
    private readonly HashSet<int> openGuards = [];
    private readonly StringBuilder output = new();

    private ShaderSource(AssetFile shader) => this.shader = shader;

    /// <summary>The text of a file with its includes expanded. Throws when one is missing.</summary>
    public static string Read(AssetFile shader, string name)
    {
        var source = new ShaderSource(shader);
        source.Append(name, searchContent: true);
        return source.output.ToString();
    }

    private static string ReadEngineText()
    {
        using Stream stream = typeof(ShaderSource).Assembly.GetManifestResourceStream(EngineFile)!;
        return new StreamReader(stream).ReadToEnd();
    }

    private void Append(string name, bool searchContent)
    {
        if (output.Length > MaxLength)
            throw new InvalidDataException($"Its includes expand to more than {MaxLength} characters.");
        var (text, isContent) = Find(name, searchContent);
        guardsByText.TryAdd(text, guardsByText.Count);
        int guard = guardsByText[text];
        if (!openGuards.Add(guard))
            return;
        // Use an include guard rather than skipping a repeated file: its first include may be in an inactive #if branch.
        output.Append($"#ifndef INCLUDED_FILE_{guard}\n#define INCLUDED_FILE_{guard}\n#line 1\n");
        AppendLines(text, isContent);
        output.Append("#endif\n");
        openGuards.Remove(guard);
    }

    private void AppendLines(string text, bool isContent)
    {
        int number = 0;
        foreach (string line in text.Split('\n'))
        {
            number++;
            string start = line.TrimStart();
            if (start.StartsWith(Include, StringComparison.Ordinal))
            {
                // The engine's files only include each other: a game's own "shadows.glsl" must not replace theirs.
                Append(start[Include.Length..].Trim(' ', '\t', '\r', '"'), searchContent: isContent);
                output.Append("\n#line ").Append(number + 1);
            }
            else if (!start.StartsWith("#version", StringComparison.Ordinal))
            {
                output.Append(line);
            }

            output.Append('\n');
        }
    }

    private (string Text, bool IsContent) Find(string name, bool searchContent)
    {
        if (name == EngineFile)
            return (engineText, false);
        if (searchContent && shader.Read(name) is { } own)
            return (Encoding.UTF8.GetString(TextAsset.StripBom(own)), true);
        byte[] builtIn = shader.ReadBuiltIn(BuiltInFolder + name) ?? throw new FileNotFoundException($"The shader source \"{name}\" was not found.");
        return (Encoding.UTF8.GetString(builtIn), false);
    }
}
