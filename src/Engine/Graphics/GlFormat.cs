using Silk.NET.OpenGL;
using Layout = Silk.NET.OpenGL.PixelFormat;

namespace Engine.Graphics;

/// <summary>How a pixel format is stored on the GPU and laid out in CPU memory.</summary>
/// <param name="Internal">The GPU's internal format.</param>
/// <param name="Layout">The channels in CPU memory.</param>
/// <param name="Type">The type of a channel in CPU memory.</param>
/// <param name="Bytes">The size of a texel in CPU memory.</param>
internal readonly record struct GlFormat(InternalFormat Internal, Layout Layout, PixelType Type, int Bytes)
{
    public bool IsDepth => Layout == Layout.DepthComponent;

    /// <summary>True when the GPU stores no alpha channel, although the CPU layout has one.</summary>
    public bool IsOpaque => Internal == InternalFormat.Rgb8;

    /// <summary>Whether a texel in memory is laid out like a <see cref="Color32"/>.</summary>
    public bool IsColor32 => Layout == Layout.Rgba && Type == PixelType.UnsignedByte;

    public static GlFormat Of(PixelFormat format) => format switch
    {
        PixelFormat.Rgba8 => new(InternalFormat.Rgba8, Layout.Rgba, PixelType.UnsignedByte, 4),
        // Rgb565 gets 8 bits per channel too: with 5-6-5, rounding tints an image green after a few blits.
        PixelFormat.Rgb8 or PixelFormat.Rgb565 => new(InternalFormat.Rgb8, Layout.Rgba, PixelType.UnsignedByte, 4),
        PixelFormat.R8 => new(InternalFormat.R8, Layout.Red, PixelType.UnsignedByte, 1),
        PixelFormat.R16Float => new(InternalFormat.R16f, Layout.Red, PixelType.HalfFloat, 2),
        PixelFormat.R32Float => new(InternalFormat.R32f, Layout.Red, PixelType.Float, 4),
        PixelFormat.Rg11B10Float => new(InternalFormat.R11fG11fB10f, Layout.Rgba, PixelType.HalfFloat, 8),
        PixelFormat.Rgba16Float => new(InternalFormat.Rgba16f, Layout.Rgba, PixelType.HalfFloat, 8),
        PixelFormat.Depth16 => new(InternalFormat.DepthComponent16, Layout.DepthComponent, PixelType.Float, 4),
        PixelFormat.Depth24 or PixelFormat.ShadowDepth => new(InternalFormat.DepthComponent24, Layout.DepthComponent, PixelType.Float, 4),
        _ => throw new ArgumentOutOfRangeException(nameof(format), format, null),
    };

    /// <summary>Decodes one texel from its CPU layout.</summary>
    public Color Read(ReadOnlySpan<byte> texel) => (Layout, Type) switch
    {
        (Layout.Rgba, PixelType.UnsignedByte) => (Color)new Color32(texel[0], texel[1], texel[2], IsOpaque ? (byte)255 : texel[3]),
        (Layout.Rgba, _) => new(Half(texel), Half(texel[2..]), Half(texel[4..]), Half(texel[6..])),
        (Layout.Red, PixelType.UnsignedByte) => new(texel[0] / 255f, 0, 0),
        (Layout.Red, PixelType.HalfFloat) => new(Half(texel), 0, 0),
        _ => new(BitConverter.ToSingle(texel), 0, 0),
    };

    /// <summary>Encodes one texel in its CPU layout.</summary>
    public void Write(Color color, Span<byte> texel)
    {
        if (Type == PixelType.Float)
        {
            BitConverter.TryWriteBytes(texel, color.R);
        }
        else if (Type == PixelType.HalfFloat)
        {
            ReadOnlySpan<float> channels = [color.R, color.G, color.B, color.A];
            for (int i = 0; i < Bytes / 2; i++)
                BitConverter.TryWriteBytes(texel[(2 * i)..], (Half)channels[i]);
        }
        else
        {
            Color32 bytes = color.To32();
            texel[0] = bytes.R;
            if (Bytes == 4)
            {
                texel[1] = bytes.G;
                texel[2] = bytes.B;
                texel[3] = bytes.A;
            }
        }
    }

    private static float Half(ReadOnlySpan<byte> bytes) => (float)BitConverter.ToHalf(bytes);
}
