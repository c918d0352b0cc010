namespace Engine.Graphics;

/// <summary>Per-renderer overrides of material properties, applied with <see cref="Rendering.Renderer.WriteBlock"/>.</summary>
public sealed class PropertyBlock : IShaderProperties
{
    internal PropertyValues Values { get; } = new();

    PropertyValues IShaderProperties.Values => Values;

    /// <summary>Removes all values.</summary>
    public void Clear() => Values.Clear();

    /// <summary>Reads a float property; 0 when the block doesn't set it.</summary>
    public float GetFloat(int id) => Values.GetVector(id)?.X ?? 0;
    /// <inheritdoc cref="GetFloat(int)"/>
    public float GetFloat(string name) => GetFloat(Shader.Property(name));
}
