namespace Engine.Graphics;

/// <summary>Per-renderer overrides of material properties, applied with <see cref="Rendering.Renderer.WriteBlock"/>.</summary>
public sealed class PropertyBlock
{
    internal PropertyValues Values { get; } = new();

    /// <summary>Removes all values.</summary>
    public void Clear() => Values.Clear();

    /// <summary>Sets a shader property, by name or by its id from <see cref="Shader.Property"/>. Arrays are copied.</summary>
    public void Set(int id, float value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, int value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Vector4 value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Color value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Matrix4 value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Texture? value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Vector4[] value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Matrix4[] value) => Values.Set(id, value);

    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, float value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, int value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Vector4 value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Color value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Matrix4 value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Texture? value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Vector4[] value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Matrix4[] value) => Set(Shader.Property(name), value);

    /// <summary>Reads a float property; 0 when the block doesn't set it.</summary>
    public float GetFloat(int id) => Values.GetVector(id)?.X ?? 0;
    /// <inheritdoc cref="GetFloat(int)"/>
    public float GetFloat(string name) => GetFloat(Shader.Property(name));
}
