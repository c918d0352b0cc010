using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A shader asset: GLSL passes with their render state, keywords and default property values.</summary>
public sealed class Shader : EngineObject
{
    internal Shader(string name, ShaderPass[] passes)
    {
        (Name, Passes) = (name, passes);
        foreach (ShaderPass pass in passes)
            pass.Shader = this;
    }

    /// <summary>Finds a shader by name in the loaded bundles, then among the built-in ones. Null when there is none.</summary>
    public static Shader? Find(string name) => Module<GraphicsState>.Current.FindShader(name);

    /// <summary>Whether all passes compile on this GPU. Compiles them on first use; always true without a GPU.</summary>
    public bool IsSupported
    {
        get
        {
            ThrowIfDestroyed();
            return Module<GraphicsState>.Current.Device is not { } device || Array.TrueForAll(Passes, pass => pass.Program(device, 0) != null);
        }
    }

    /// <summary>The id of a property name, stable for the life of the process. Thread-safe.</summary>
    public static int Property(string name) => PropertyNames.IdOf(name);

    /// <summary>Sets a property for all shaders. A value on the material or in a property block takes precedence.</summary>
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

    /// <summary>Enables or disables a keyword for all shaders that declare it.</summary>
    public static void SetKeyword(string name, bool on) => Module<GraphicsState>.Current.Keywords.Set(name, on);

    internal ShaderPass[] Passes { get; }

    /// <summary>The default values of the properties.</summary>
    internal PropertyValues Defaults { get; } = new();

    /// <summary>The declared keywords; keyword i is bit i of a variant mask.</summary>
    internal string[] Keywords { get; init; } = [];

    /// <summary>Properties that may differ between the instances of one draw call.</summary>
    internal InstanceProperty[] PerInstance { get; set; } = [];

    /// <summary>Macros defined in all passes, so that several shaders can share the same GLSL files.</summary>
    internal string[] Defines { get; init; } = [];

    internal int Queue { get; init; } = 2000;

    /// <summary>Whether a property of this name occurs in the shader.</summary>
    internal bool Reads(string property) => Array.Exists(Passes, pass => pass.Contains(property));

    private static PropertyValues Globals => Module<GraphicsState>.Current.Globals;

    internal override void Remove()
    {
        base.Remove();
        foreach (ShaderPass pass in Passes)
            pass.DeletePrograms();
    }
}
