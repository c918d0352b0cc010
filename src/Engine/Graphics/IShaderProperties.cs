namespace Engine.Graphics;

/// <summary>What holds values of shader properties: a <see cref="Material"/> or a <see cref="PropertyBlock"/>.</summary>
public interface IShaderProperties
{
    internal PropertyValues Values { get; }
}
