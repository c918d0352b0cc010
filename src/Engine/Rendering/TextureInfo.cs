using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Describes a render target.</summary>
public record struct TextureInfo
{
    /// <summary>The width in texels.</summary>
    public int Width;
    /// <summary>The height in texels.</summary>
    public int Height;
    /// <summary>The precision of the depth buffer in bits; 0 for none.</summary>
    public int DepthBits;
    public PixelFormat Format;
    /// <summary>How the texture is sampled between texels.</summary>
    public Filter Filter;
    /// <summary>How coordinates outside 0 to 1 are sampled.</summary>
    public Wrap Wrap;

    internal readonly TargetTexture Rent()
    {
        TargetTexture texture = TargetTexture.Rent(Width, Height, DepthBits, Format);
        texture.Filter = Filter;
        texture.Wrap = Wrap;
        return texture;
    }
}
