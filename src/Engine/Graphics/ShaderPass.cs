using System.Text;
using Engine.Application;

namespace Engine.Graphics;

/// <summary>One pass of a shader, with a cache of its compiled variants.</summary>
internal sealed class ShaderPass(string tag, PassState state, string vertex, string fragment)
{
    private readonly Dictionary<(ulong, ProgramKind), GlProgram?> programs = [];

    public Shader Shader { get; set; } = null!;
    public string Tag => tag;
    public PassState State => state;

    /// <summary>How many times each mesh is drawn, distinguished by gl_InstanceID. Meant for override materials: instanced draws ignore it.</summary>
    public int Copies { get; init; } = 1;

    /// <summary>The program for a keyword mask, compiled on first use. Null when compilation fails, which is logged once.</summary>
    public GlProgram? Program(GlDevice device, ulong keywords, ProgramKind kind = ProgramKind.Plain)
    {
        if (programs.TryGetValue((keywords, kind), out GlProgram? program))
            return program;
        try
        {
            program = new(device, BuildSource(isVertex: true, keywords, kind), BuildSource(isVertex: false, keywords, kind));
        }
        catch (InvalidDataException e)
        {
            Log.Error($"The shader \"{Shader.Name}\" can't be compiled, pass \"{tag}\": {e.Message}", Shader);
        }

        return programs[(keywords, kind)] = program;
    }

    /// <summary>Whether a word occurs in the pass's GLSL.</summary>
    public bool Contains(string word) => vertex.Contains(word, StringComparison.Ordinal) || fragment.Contains(word, StringComparison.Ordinal);

    public void DeletePrograms()
    {
        foreach (GlProgram? program in programs.Values)
            program?.Dispose();
        programs.Clear();
    }

    private string BuildSource(bool isVertex, ulong keywords, ProgramKind kind)
    {
        var source = new StringBuilder("#version 330 core\n#define ").Append(isVertex ? "VERTEX" : "FRAGMENT").Append('\n');
        if (kind != ProgramKind.Plain)
            source.Append("#define ").Append(kind == ProgramKind.Instanced ? "INSTANCED" : "SKINNED").Append('\n');
        foreach (string name in Shader.Defines)
            source.Append("#define ").Append(name).Append('\n');
        for (int i = 0; i < Shader.Keywords.Length; i++)
        {
            if ((keywords & 1ul << i) != 0)
                source.Append("#define ").Append(Shader.Keywords[i]).Append('\n');
        }

        if (kind == ProgramKind.Instanced && !isVertex)
            source.Append("flat in vec4 vInstance0, vInstance1;\n");
        foreach (InstanceProperty property in Shader.PerInstance)
            source.Append(property.Declare(isVertex, kind == ProgramKind.Instanced)).Append('\n');
        return source.Append(isVertex ? vertex : fragment).ToString();
    }
}

/// <summary>How a program transforms its vertices.</summary>
internal enum ProgramKind
{
    /// <summary>By one matrix, given as a uniform.</summary>
    Plain,
    /// <summary>By one matrix per instance.</summary>
    Instanced,
    /// <summary>By weighted bone matrices.</summary>
    Skinned,
}
