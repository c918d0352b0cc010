using System.Text;
using Engine.Application;

namespace Engine.Graphics;

/// <summary>One way in which a shader draws, and its programs for each set of keywords.</summary>
internal sealed class ShaderPass(string tag, PassState state, string vertex, string fragment)
{
    private readonly Dictionary<(ulong, bool), CardProgram?> programs = [];

    public Shader Shader { get; set; } = null!;
    public string Tag => tag;
    public PassState State => state;

    /// <summary>The program for the keywords that are on, for one place or many. Compiled when first wanted; null, after one error entry, when it can't be.</summary>
    public CardProgram? Program(GraphicsCard card, ulong keywords, bool instanced = false)
    {
        if (programs.TryGetValue((keywords, instanced), out CardProgram? program))
            return program;
        try
        {
            program = new(card, Complete(instanced ? "VERTEX\n#define INSTANCED" : "VERTEX", vertex, keywords), Complete("FRAGMENT", fragment, keywords));
        }
        catch (InvalidDataException e)
        {
            Log.Error($"The shader \"{Shader.Name}\" can't be compiled, pass \"{tag}\": {e.Message}", Shader);
        }

        return programs[(keywords, instanced)] = program;
    }

    public void Forget()
    {
        foreach (CardProgram? program in programs.Values)
            program?.Dispose();
        programs.Clear();
    }

    private string Complete(string stage, string text, ulong keywords)
    {
        var whole = new StringBuilder("#version 330 core\n#define ").Append(stage).Append('\n');
        for (int i = 0; i < Shader.Keywords.Length; i++)
        {
            if ((keywords & 1ul << i) != 0)
                whole.Append("#define ").Append(Shader.Keywords[i]).Append('\n');
        }

        return whole.Append(text).ToString();
    }
}
