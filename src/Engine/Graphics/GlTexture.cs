using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>An OpenGL texture object. The finalizer queues its deletion if it was never disposed.</summary>
internal sealed unsafe class GlTexture : IDisposable
{
    private readonly GlDevice card;
    private readonly CardFormat format;
    private readonly bool hasMipmaps;
    private (Filter Filter, Wrap Wrap, float MipBias)? sampling;

    public GlTexture(GlDevice card, int width, int height, PixelFormat format, bool mipmaps, bool isOpacity)
    {
        (this.card, this.format, hasMipmaps, Width, Height) = (card, CardFormat.Of(format), mipmaps, width, height);
        Handle = card.Gl.GenTexture();
        card.WorkOn(this);
        card.Gl.TexImage2D(TextureTarget.Texture2D, 0, this.format.Stored, (uint)width, (uint)height, 0, this.format.Layout, this.format.Type, null);
        if (!mipmaps)
            Set(TextureParameterName.TextureMaxLevel, 0);
        if (!isOpacity)
            return;
        Set(TextureParameterName.TextureSwizzleR, (int)GLEnum.One);
        Set(TextureParameterName.TextureSwizzleG, (int)GLEnum.One);
        Set(TextureParameterName.TextureSwizzleB, (int)GLEnum.One);
        Set(TextureParameterName.TextureSwizzleA, (int)GLEnum.Red);
    }

    ~GlTexture() => card.DropTexture(Handle);

    public uint Handle { get; private set; }
    public int Width { get; }
    public int Height { get; }
    public bool IsDepth => format.IsDepth;

    public void Write(IntRect area, ReadOnlySpan<byte> texels)
    {
        card.WorkOn(this);
        fixed (byte* first = texels)
            card.Gl.TexSubImage2D(TextureTarget.Texture2D, 0, area.X, area.Y, (uint)area.Width, (uint)area.Height, format.Layout, format.Type, first);
        if (hasMipmaps)
            card.Gl.GenerateMipmap(TextureTarget.Texture2D);
    }

    /// <summary>Reads all texels back from the GPU.</summary>
    public void Read(Span<byte> into)
    {
        card.WorkOn(this);
        fixed (byte* first = into)
            card.Gl.GetTexImage(TextureTarget.Texture2D, 0, format.Layout, format.Type, first);
    }

    public void SetSampling(Filter filter, Wrap wrap, float mipBias)
    {
        if (sampling == (filter, wrap, mipBias))
            return;
        sampling = (filter, wrap, mipBias);
        card.WorkOn(this);
        TextureMinFilter small = (filter, hasMipmaps) switch
        {
            (Filter.Point, false) => TextureMinFilter.Nearest,
            (Filter.Point, true) => TextureMinFilter.NearestMipmapNearest,
            (_, false) => TextureMinFilter.Linear,
            _ => TextureMinFilter.LinearMipmapLinear,
        };
        int edge = (int)(wrap == Wrap.Repeat ? TextureWrapMode.Repeat : TextureWrapMode.ClampToEdge);
        Set(TextureParameterName.TextureMinFilter, (int)small);
        Set(TextureParameterName.TextureMagFilter, (int)(filter == Filter.Point ? TextureMagFilter.Nearest : TextureMagFilter.Linear));
        Set(TextureParameterName.TextureWrapS, edge);
        Set(TextureParameterName.TextureWrapT, edge);
        card.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureLodBias, mipBias);
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        card.DropTexture(Handle);
        Handle = 0;
    }

    private void Set(TextureParameterName name, int value) => card.Gl.TexParameter(TextureTarget.Texture2D, name, value);
}
