using Engine.Application;

namespace Engine.Graphics;

/// <summary>A render target: a texture that cameras and commands can draw into.</summary>
public sealed class TargetTexture : Texture
{
    /// <summary>The largest width and height of a render target.</summary>
    public const int MaxSize = 8192;

    private TargetTexture? depth;

    /// <summary>
    /// Creates a render target; depth bits above 0 give it a depth buffer. A format that can't be drawn into becomes
    /// <see cref="PixelFormat.Rgba8"/>, and a size beyond <see cref="MaxSize"/> is scaled down as <see cref="Limit"/> does.
    /// </summary>
    public TargetTexture(int width, int height, int depthBits = 0, PixelFormat format = PixelFormat.Rgba8)
        : base(Limit(width, height).X, Limit(width, height).Y, GraphicsFacts.Supports(format) ? format : PixelFormat.Rgba8) =>
        DepthBits = depthBits <= 0 ? 0 : depthBits <= 16 ? 16 : 24;

    /// <summary>The size that a render target really gets: scaled down, with the same aspect ratio, until it fits <see cref="MaxSize"/>.</summary>
    public static Int2 Limit(int width, int height)
    {
        long longest = Math.Max(width, height);
        if (longest <= MaxSize || Math.Min(width, height) < 1)
            return new(width, height);
        return new((int)Math.Max(1, (long)width * MaxSize / longest), (int)Math.Max(1, (long)height * MaxSize / longest));
    }

    /// <summary>Rents a pooled render target with undefined content; return it with <see cref="GiveBack"/>. A size of 0 means the screen's.</summary>
    public static TargetTexture Rent(int width, int height, int depthBits = 0, PixelFormat format = PixelFormat.Rgba8) =>
        Module<GraphicsState>.Current.Targets.Rent(width == 0 ? Screen.Width : width, height == 0 ? Screen.Height : height, depthBits, format);

    /// <summary>Returns a rented render target to the pool. Null is ignored.</summary>
    public static void GiveBack(TargetTexture? texture)
    {
        if (texture != null)
            Module<GraphicsState>.Current.Targets.GiveBack(texture);
    }

    /// <summary>True once the GPU memory is allocated, until <see cref="Release"/>.</summary>
    public bool IsCreated { get; private set; }

    /// <summary>Allocates the GPU memory now instead of at first use.</summary>
    public void Create()
    {
        ThrowIfDestroyed();
        IsCreated = true;
        if (Module<GraphicsState>.Current.Device is { } device)
            GetGpuTexture(device);
    }

    /// <summary>A hint that the content is no longer needed. Desktop GPUs gain nothing from it, so the content stays.</summary>
    public void Discard() => ThrowIfDestroyed();

    /// <summary>Frees the GPU memory and loses the content. The next use allocates it again.</summary>
    public void Release()
    {
        DropCpuCopy();
        GpuTexture?.Dispose();
        GpuTexture = null;
        IsCreated = false;
        depth?.Remove();
        depth = null;
    }

    /// <summary>The precision of the attached depth buffer: 0 (none), 16 or 24 bits.</summary>
    internal int DepthBits { get; }

    /// <summary>True when this texture itself has a depth format.</summary>
    internal bool IsDepth => GlFormat.Of(Format).IsDepth;

    /// <summary>The depth buffer, created on first use: this texture if it has a depth format, null if it has no depth.</summary>
    internal TargetTexture? Depth =>
        IsDepth ? this : DepthBits == 0 ? null
        : depth ??= new(Width, Height, 0, DepthBits == 16 ? PixelFormat.Depth16 : PixelFormat.Depth24) { Name = Name + " depth" };

    /// <summary>Returns the GPU texture for drawing into, and drops the CPU copy, which is about to become stale.</summary>
    internal GlTexture GetGpuTextureForDrawing(GlDevice device)
    {
        IsCreated = true;
        GlTexture own = GetGpuTexture(device);
        DropCpuCopy();
        return own;
    }

    private protected override PixelFormat StoredFormat => Format == PixelFormat.ShadowDepth && DepthBits == 16 ? PixelFormat.Depth16 : Format;

    // Any draw call can change a render target, so a readback is never cached.
    private protected override bool CachesReadback => false;

    internal override void Remove()
    {
        Release();
        base.Remove();
    }
}
