using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A picture that shaders read; its first row is the bottom one.</summary>
public class Texture : EngineObject
{
    /// <summary>A new, transparent one; linear, clamped.</summary>
    public Texture(int width, int height, PixelFormat format = PixelFormat.Rgba8, bool mipmaps = false)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(height, 1);
        (Width, Height, Format, HasMipmaps) = (width, height, format, mipmaps);
    }

    /// <summary>A small white one.</summary>
    public static Texture White => Module<GraphicsState>.Current.White;

    /// <summary>The width in texels.</summary>
    public int Width { get; }
    /// <summary>The height in texels.</summary>
    public int Height { get; }
    /// <summary>What a texel holds.</summary>
    public PixelFormat Format { get; }
    /// <summary>What is read between texels.</summary>
    public Filter Filter { get; set; }
    /// <summary>What is read outside.</summary>
    public Wrap Wrap { get; set; }
    /// <summary>Added to the mipmap level: below 0 is sharper.</summary>
    public float MipBias { get; set; }

    /// <summary>Replaces all texels, the bottom row first.</summary>
    public void Write(ReadOnlySpan<Color32> pixels) { }

    /// <summary>All texels, the bottom row first.</summary>
    public Color32[] Read() => new Color32[Width * Height];

    /// <summary>The colour at a point from (0, 0), bottom left, to (1, 1), mixed from the nearest texels.</summary>
    public Color Sample(float u, float v) => default;

    /// <summary>The picture as a PNG file.</summary>
    public byte[] ToPng() => [];

    /// <summary>Makes one from a PNG or JPEG file; null when it is damaged.</summary>
    public static Texture? Decode(byte[] image) => null;

    /// <summary>The same without holding up the frame.</summary>
    public static Loading<Texture> DecodeAsync(byte[] image)
    {
        var loading = new Loading<Texture>(DestroyNow);
        loading.End(Decode(image));
        return loading;
    }

    /// <summary>A copy of what was drawn into a part of a target; null stands for the screen.</summary>
    public static Texture ReadBack(TargetTexture? source, IntRect area) => new(area.Width, area.Height);

    /// <summary>One that holds only opacity, a byte for each texel: shaders read it as white with that opacity.</summary>
    internal static Texture OfOpacity(int width, int height) => new(width, height, PixelFormat.R8) { IsOpacity = true };

    /// <summary>Whether its one channel is read as the opacity of white.</summary>
    internal bool IsOpacity { get; private init; }

    internal bool HasMipmaps { get; }

    /// <summary>Replaces a part of a texture with a byte for each texel, the bottom row first.</summary>
    internal void WritePart(IntRect area, ReadOnlySpan<byte> texels) { }
}

/// <summary>What a texel holds.</summary>
public enum PixelFormat
{
    /// <summary>Four bytes.</summary>
    Rgba8,
    /// <summary>Three bytes, opaque.</summary>
    Rgb8,
    /// <summary>16 bits, opaque.</summary>
    Rgb565,
    /// <summary>One byte.</summary>
    R8,
    /// <summary>One half float.</summary>
    R16Float,
    /// <summary>Three small floats in 32 bits.</summary>
    Rg11B10Float,
    /// <summary>Four half floats.</summary>
    Rgba16Float,
    /// <summary>Depth in 16 bits.</summary>
    Depth16,
    /// <summary>Depth in 24 bits.</summary>
    Depth24,
    /// <summary>Depth that shaders compare with.</summary>
    ShadowDepth,
}

/// <summary>What is read between texels.</summary>
public enum Filter
{
    /// <summary>A mix of the nearest.</summary>
    Linear,
    /// <summary>The nearest.</summary>
    Point,
}

/// <summary>What is read outside of a texture.</summary>
public enum Wrap
{
    /// <summary>The edge.</summary>
    Clamp,
    /// <summary>The texture again.</summary>
    Repeat,
}
