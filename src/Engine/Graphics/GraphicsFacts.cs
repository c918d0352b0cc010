using Engine.Application;

namespace Engine.Graphics;

/// <summary>The capabilities of the GPU.</summary>
public static class GraphicsFacts
{
    // Enum.IsDefined would rebuild its reflection cache after every garbage collection.
    private static readonly int formatCount = Enum.GetValues<PixelFormat>().Length;

    /// <summary>Whether the format can be used for render targets. Without a GPU, every defined format counts as supported.</summary>
    public static bool Supports(PixelFormat format) => (uint)format < formatCount && Module<GraphicsState>.Current.Device?.IsRenderable(format) != false;
}
