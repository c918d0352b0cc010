namespace Engine.Graphics;

/// <summary>A texture that can be drawn into.</summary>
public sealed class TargetTexture : Texture
{
    /// <summary>A new one; depth bits above 0 give it a depth buffer. A format that can't be drawn into becomes <see cref="PixelFormat.Rgba8"/>.</summary>
    public TargetTexture(int width, int height, int depthBits = 0, PixelFormat format = PixelFormat.Rgba8) : base(width, height, format) => DepthBits = depthBits;

    /// <summary>One from the pool, with any content; a size of 0 is the screen's.</summary>
    public static TargetTexture Rent(int width, int height, int depthBits = 0, PixelFormat format = PixelFormat.Rgba8) =>
        new(width == 0 ? Application.Screen.Width : width, height == 0 ? Application.Screen.Height : height, depthBits, format);

    /// <summary>Gives one back to the pool.</summary>
    public static void GiveBack(TargetTexture? texture) { }

    /// <summary>Whether it has its memory; false again when the content was lost.</summary>
    public bool IsCreated { get; private set; }

    /// <summary>Takes its memory now instead of at the first drawing.</summary>
    public void Create() => IsCreated = true;

    /// <summary>The content is no longer needed.</summary>
    public void Discard() { }

    /// <summary>Gives its memory back; the next drawing takes it anew.</summary>
    public void Release() => IsCreated = false;

    internal int DepthBits { get; }
}
