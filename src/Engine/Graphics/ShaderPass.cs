using System.Text;
using Engine.Application;

namespace Engine.Graphics;

/// <summary>One way in which a shader draws, and its programs for each set of keywords.</summary>
internal sealed class ShaderPass(string tag, PassState state, string vertex, string fragment)
{
    private readonly Dictionary<(ulong, ProgramKind), CardProgram?> programs = [];

    public Shader Shader { get; set; } = null!;
    public string Tag => tag;
    public PassState State => state;

    /// <summary>How often it draws a mesh; gl_InstanceID tells the copies apart. For override materials: instanced draws ignore it.</summary>
    public int Copies { get; init; } = 1;

    /// <summary>The program for the keywords that are on, compiled when first wanted; null, after one error entry, when it can't be.</summary>
    public CardProgram? Program(GlDevice card, ulong keywords, ProgramKind kind = ProgramKind.Plain)
    {
        if (programs.TryGetValue((keywords, kind), out CardProgram? program))
            return program;
        try
        {
            program = new(card, Complete(isVertex: true, keywords, kind), Complete(isVertex: false, keywords, kind));
        }
        catch (InvalidDataException e)
        {
            Log.Error($"The shader \"{Shader.Name}\" can't be compiled, pass \"{tag}\": {e.Message}", Shader);
        }

        return programs[(keywords, kind)] = program;
    }

    public void Forget()
    {
        foreach (CardProgram? program in programs.Values)
            program?.Dispose();
        programs.Clear();
    }

    private string Complete(bool isVertex, ulong keywords, ProgramKind kind)
    {
        var whole = new StringBuilder("#version 330 core\n#define ").Append(isVertex ? "VERTEX" : "FRAGMENT").Append('\n');
        if (kind != ProgramKind.Plain)
            whole.Append("#define ").Append(kind == ProgramKind.Instanced ? "INSTANCED" : "SKINNED").Append('\n');
        foreach (string name in Shader.Defines)
            whole.Append("#define ").Append(name).Append('\n');
        for (int i = 0; i < Shader.Keywords.Length; i++)
        {
            if ((keywords & 1ul << i) != 0)
                whole.Append("#define ").Append(Shader.Keywords[i]).Append('\n');
        }

        if (kind == ProgramKind.Instanced && !isVertex)
            whole.Append("flat in vec4 vInstance0, vInstance1;\n");
        foreach (InstanceProperty property in Shader.PerInstance)
            whole.Append(property.Declare(isVertex, kind == ProgramKind.Instanced)).Append('\n');
        return whole.Append(isVertex ? vertex : fragment).ToString();
    }
}

/// <summary>What a mesh's place and shape come from.</summary>
internal enum ProgramKind
{
    /// <summary>One place for all.</summary>
    Plain,
    /// <summary>A place for each of many.</summary>
    Instanced,
    /// <summary>Bones.</summary>
    Skinned,
}
