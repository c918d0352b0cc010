using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>How surfaces are drawn: GLSL programs and what they want to know.</summary>
public sealed class Shader : EngineObject
{
    internal Shader(string name, ShaderPass[] passes)
    {
        (Name, Passes) = (name, passes);
        foreach (ShaderPass pass in passes)
            pass.Shader = this;
    }

    /// <summary>The shader of that name from the open bundles, else the built-in one.</summary>
    public static Shader? Find(string name) => Module<GraphicsState>.Current.FindShader(name);

    /// <summary>Whether this machine can draw with it.</summary>
    public bool IsSupported
    {
        get
        {
            ThrowIfDestroyed();
            return Module<GraphicsState>.Current.Card is not { } card || Array.TrueForAll(Passes, pass => pass.Program(card, 0) != null);
        }
    }

    /// <summary>The number of a property's name, the same as long as the process runs.</summary>
    public static int Property(string name) => PropertyNames.Number(name);

    /// <summary>A value for all shaders that get none closer by.</summary>
    public static void SetGlobal(int id, float value) => Globals.Set(id, value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, int value) => Globals.Set(id, value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Vector4 value) => Globals.Set(id, value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Color value) => Globals.Set(id, value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Matrix4 value) => Globals.Set(id, value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Texture? value) => Globals.Set(id, value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Vector4[] value) => Globals.Set(id, value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Matrix4[] value) => Globals.Set(id, value);

    /// <summary>Switches a variant of all shaders that know the keyword.</summary>
    public static void SetKeyword(string name, bool on) => Module<GraphicsState>.Current.Keywords.Set(name, on);

    internal ShaderPass[] Passes { get; }

    /// <summary>The values of properties that nobody sets.</summary>
    internal PropertyValues Defaults { get; } = new();

    /// <summary>The keywords that it knows; the first one is the lowest bit of a variant.</summary>
    internal string[] Keywords { get; init; } = [];

    /// <summary>Properties that may differ between the instances of one draw call.</summary>
    internal InstanceProperty[] PerInstance { get; set; } = [];

    /// <summary>Names that are defined in all its texts, so that several shaders can share them.</summary>
    internal string[] Defines { get; init; } = [];

    internal int Queue { get; init; } = 2000;

    private static PropertyValues Globals => Module<GraphicsState>.Current.Globals;

    internal override void Remove()
    {
        base.Remove();
        foreach (ShaderPass pass in Passes)
            pass.Forget();
    }
}
