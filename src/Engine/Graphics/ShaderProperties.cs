namespace Engine.Graphics;

public static class ShaderProperties
{
    /// <summary>Sets a shader property, by name or by its id from <see cref="Shader.Property"/>. Arrays are copied.</summary>
    public static void Set(this IShaderProperties target, int id, float value) => target.Values.Set(id, value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, int id, int value) => target.Values.Set(id, value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, int id, Vector4 value) => target.Values.Set(id, value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, int id, Color value) => target.Values.Set(id, value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, int id, Matrix4 value) => target.Values.Set(id, value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, int id, Texture? value) => target.Values.Set(id, value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, int id, Vector4[] value) => target.Values.Set(id, value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, int id, Matrix4[] value) => target.Values.Set(id, value);

    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, string name, float value) => target.Values.Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, string name, int value) => target.Values.Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, string name, Vector4 value) => target.Values.Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, string name, Color value) => target.Values.Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, string name, Matrix4 value) => target.Values.Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, string name, Texture? value) => target.Values.Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, string name, Vector4[] value) => target.Values.Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(IShaderProperties, int, float)"/>
    public static void Set(this IShaderProperties target, string name, Matrix4[] value) => target.Values.Set(Shader.Property(name), value);
}
