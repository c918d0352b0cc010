using Engine.Scene;

namespace Engine.Graphics;

/// <summary>How surfaces are drawn: GLSL programs and what they want to know.</summary>
public sealed class Shader : EngineObject
{
    internal Shader() { }

    /// <summary>The shader of that name from the open bundles, else the built-in one.</summary>
    public static Shader? Find(string name) => null;

    /// <summary>Whether this machine can draw with it.</summary>
    public bool IsSupported => true;

    /// <summary>The number of a property's name, the same as long as the process runs.</summary>
    public static int Property(string name) => PropertyNames.Number(name);

    /// <summary>A value for all shaders that get none closer by.</summary>
    public static void SetGlobal(int id, float value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, int value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Vector4 value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Color value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Matrix4 value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Texture? value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Vector4[] value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public static void SetGlobal(int id, Matrix4[] value) { }

    /// <summary>Switches a variant of all shaders that know the keyword.</summary>
    public static void SetKeyword(string name, bool on) { }
}
