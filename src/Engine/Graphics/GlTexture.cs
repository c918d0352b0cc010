/*
 * Wraps one 2D texture: the constructor allocates its storage, Write and Read move texels of level
 * 0, and SetSampling changes filtering and wrapping. These calls bind the texture through the
 * device's BindForEdit first, because GL edits whatever texture is bound. Deletion goes through
 * the device's queue, since a finalizer has no GL context.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>An OpenGL texture object. The finalizer queues its deletion if it was never disposed.</summary>
internal sealed unsafe class GlTexture : IDisposable
{
    private readonly GlDevice device;
    private readonly GlFormat format;
    private readonly bool hasMipmaps;
    /// <summary>
    /// The settings last sent to GL; null at first, so the first SetSampling call always applies.
    /// </summary>
    private (Filter Filter, Wrap Wrap, float MipBias)? sampling;

    public GlTexture(GlDevice device, int width, int height, PixelFormat format, bool mipmaps, bool isAlphaOnly)
    {
        this.device = device;
        this.format = GlFormat.Of(format);
        hasMipmaps = mipmaps;
        Width = width;
        Height = height;
        Handle = device.Gl.GenTexture();
        device.BindForEdit(this);
        // The null pointer reserves storage without filling it; texels arrive later through Write.
        device.Gl.TexImage2D(TextureTarget.Texture2D, 0, this.format.Internal, (uint)width, (uint)height, 0, this.format.Layout, this.format.Type, null);
        // GL would otherwise expect a full mipmap chain under its default filter and treat the
        // texture as incomplete.
        if (!mipmaps)
            Set(TextureParameterName.TextureMaxLevel, 0);
        if (!isAlphaOnly)
            return;
        // The single channel is stored as red but sampled as alpha with white colour: a stored 0.5
        // reads as (1, 1, 1, 0.5).
        Set(TextureParameterName.TextureSwizzleR, (int)GLEnum.One);
        Set(TextureParameterName.TextureSwizzleG, (int)GLEnum.One);
        Set(TextureParameterName.TextureSwizzleB, (int)GLEnum.One);
        Set(TextureParameterName.TextureSwizzleA, (int)GLEnum.Red);
    }

    ~GlTexture() => device.QueueDeleteTexture(Handle);

    public uint Handle { get; private set; }
    public int Width { get; }
    public int Height { get; }
    public bool IsDepth => format.IsDepth;

    /// <summary>
    /// The span must cover the whole area in the texture's own format, as GL receives just a
    /// pointer. Smaller levels are rebuilt from level 0 afterwards, even for a small area.
    /// </summary>
    public void Write(IntRect area, ReadOnlySpan<byte> texels)
    {
        device.BindForEdit(this);
        fixed (byte* first = texels)
            device.Gl.TexSubImage2D(TextureTarget.Texture2D, 0, area.X, area.Y, (uint)area.Width, (uint)area.Height, format.Layout, format.Type, first);
        if (hasMipmaps)
            device.Gl.GenerateMipmap(TextureTarget.Texture2D);
    }

    /// <summary>Reads all texels back from the GPU.</summary>
    public void Read(Span<byte> into)
    {
        // The span needs room for Width × Height texels. The call waits until the GPU has finished
        // drawing to the texture.
        device.BindForEdit(this);
        fixed (byte* first = into)
            device.Gl.GetTexImage(TextureTarget.Texture2D, 0, format.Layout, format.Type, first);
    }

    public void SetSampling(Filter filter, Wrap wrap, float mipBias)
    {
        if (sampling == (filter, wrap, mipBias))
            return;
        sampling = (filter, wrap, mipBias);
        device.BindForEdit(this);
        // Mipmap filters are chosen only when the levels exist. Any filter other than Point counts
        // as linear, and with mipmaps it also blends between two levels.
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
        device.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureLodBias, mipBias);
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        device.QueueDeleteTexture(Handle);
        Handle = 0;
    }

    private void Set(TextureParameterName name, int value) => device.Gl.TexParameter(TextureTarget.Texture2D, name, value);
}
