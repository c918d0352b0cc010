using Engine.Application;

namespace Engine.Graphics;

/// <summary>Pools temporary render targets, and destroys those that stay unused.</summary>
internal sealed class TargetPool(Clocks clocks)
{
    private const int KeptFrames = 60;

    private readonly List<(TargetTexture Texture, int Since)> free = [];

    public TargetTexture Rent(int width, int height, int depthBits, PixelFormat format)
    {
        if (!GraphicsFacts.Supports(format))
            format = PixelFormat.Rgba8;
        Int2 size = TargetTexture.Limit(width, height);
        for (int i = free.Count - 1; i >= 0; i--)
        {
            TargetTexture texture = free[i].Texture;
            if (texture == null || texture.Width != size.X || texture.Height != size.Y || texture.Format != format
                || (texture.DepthBits > 0) != (depthBits > 0) || texture.DepthBits < Math.Min(24, depthBits))
                continue;
            free.RemoveAt(i);
            return texture;
        }

        return new(width, height, depthBits, format);
    }

    public void GiveBack(TargetTexture texture)
    {
        foreach (var (other, _) in free)
        {
            if (ReferenceEquals(other, texture))
                return;
        }

        texture.Filter = Filter.Linear;
        texture.Wrap = Wrap.Clamp;
        texture.MipBias = 0;
        free.Add((texture, clocks.Frame));
    }

    /// <summary>Destroys the textures that have not been rented for a while.</summary>
    public void Trim(bool isResizing)
    {
        // While a window is dragged to a new size, every frame leaves screen-sized textures that never fit again.
        int keptFrames = isResizing ? 1 : KeptFrames;
        for (int i = free.Count - 1; i >= 0; i--)
        {
            if (clocks.Frame - free[i].Since <= keptFrames)
                continue;
            free[i].Texture.Remove();
            free.RemoveAt(i);
        }
    }
}
