using Engine.Application;

namespace Engine.Graphics;

/// <summary>The capabilities of the GPU and the graphics API.</summary>
public static class GraphicsFacts
{
    // Enum.IsDefined would rebuild its reflection cache after every garbage collection.
    private static readonly int formatCount = Enum.GetValues<PixelFormat>().Length;

    /// <summary>Whether the format can be used for render targets. Without a GPU, every defined format counts as supported.</summary>
    public static bool Supports(PixelFormat format) => (uint)format < formatCount && Module<GraphicsState>.Current.Device?.IsRenderable(format) != false;
    /// <summary>Whether the depth buffer is reversed, with 1 at the near plane.</summary>
    public static bool ReversedDepth => false;
    /// <summary>Whether this is a mobile GPU.</summary>
    public static bool IsMobile => false;
    /// <summary>Whether shadow maps must be sampled without filtering.</summary>
    public static bool PointShadows => false;
    /// <summary>The graphics API in use.</summary>
    public static GraphicsKind Kind => GraphicsKind.OpenGl;
}

/// <summary>The supported graphics APIs.</summary>
public enum GraphicsKind
{
    OpenGl,
}
