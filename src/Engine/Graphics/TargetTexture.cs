using Engine.Application;

namespace Engine.Graphics;

/// <summary>A texture that can be drawn into.</summary>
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

    /// <summary>One from the pool, with any content; a size of 0 is the screen's.</summary>
    public static TargetTexture Rent(int width, int height, int depthBits = 0, PixelFormat format = PixelFormat.Rgba8) =>
        Module<GraphicsState>.Current.Targets.Rent(width == 0 ? Screen.Width : width, height == 0 ? Screen.Height : height, depthBits, format);

    /// <summary>Gives one back to the pool.</summary>
    public static void GiveBack(TargetTexture? texture)
    {
        if (texture != null)
            Module<GraphicsState>.Current.Targets.GiveBack(texture);
    }

    /// <summary>Whether it has its memory; false again when the content was lost.</summary>
    public bool IsCreated { get; private set; }

    /// <summary>Takes its memory now instead of at the first drawing.</summary>
    public void Create()
    {
        ThrowIfDestroyed();
        IsCreated = true;
        if (Module<GraphicsState>.Current.Card is { } card)
            Take(card);
    }

    /// <summary>The content is no longer needed. Desktop cards gain nothing by forgetting it, so it stays.</summary>
    public void Discard() => ThrowIfDestroyed();

    /// <summary>Gives its memory back; the next drawing takes it anew.</summary>
    public void Release()
    {
        ForgetMemory();
        OnCard?.Dispose();
        OnCard = null;
        IsCreated = false;
        depth?.Remove();
        depth = null;
    }

    /// <summary>Bits of its own depth buffer: 0, 16 or 24.</summary>
    internal int DepthBits { get; }

    /// <summary>Whether it holds depth itself.</summary>
    internal bool IsDepth => CardFormat.Of(Format).IsDepth;

    /// <summary>Its depth buffer, itself when it holds depth, else null.</summary>
    internal TargetTexture? Depth =>
        IsDepth ? this : DepthBits == 0 ? null : depth ??= new(Width, Height, 0, DepthBits == 16 ? PixelFormat.Depth16 : PixelFormat.Depth24) { Name = Name + " depth" };

    /// <summary>Its texture on the card, into which something is about to be drawn.</summary>
    internal GlTexture TakeToDraw(GlDevice card)
    {
        IsCreated = true;
        GlTexture own = Take(card);
        ForgetMemory();
        return own;
    }

    private protected override PixelFormat StoredFormat => Format == PixelFormat.ShadowDepth && DepthBits == 16 ? PixelFormat.Depth16 : Format;

    // More may be drawn at any moment.
    private protected override bool KeepsCopy => false;

    internal override void Remove()
    {
        Release();
        base.Remove();
    }
}
