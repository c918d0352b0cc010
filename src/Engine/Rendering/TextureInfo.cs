using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Describes a target texture.</summary>
public record struct TextureInfo
{
    /// <summary>The width in texels.</summary>
    public int Width;
    /// <summary>The height in texels.</summary>
    public int Height;
    /// <summary>Bits of its depth buffer; 0 without one.</summary>
    public int DepthBits;
    /// <summary>What a texel holds.</summary>
    public PixelFormat Format;
    /// <summary>What is read between texels.</summary>
    public Filter Filter;
    /// <summary>What is read outside.</summary>
    public Wrap Wrap;

    internal readonly TargetTexture Rent()
    {
        TargetTexture texture = TargetTexture.Rent(Width, Height, DepthBits, Format);
        texture.Filter = Filter;
        texture.Wrap = Wrap;
        return texture;
    }
}
