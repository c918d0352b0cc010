using Engine.Application;

namespace Engine.Graphics;

/// <summary>What the graphics card can do.</summary>
public static class GraphicsFacts
{
    // Enum.IsDefined would rebuild its reflection cache after every garbage collection.
    private static readonly int formatCount = Enum.GetValues<PixelFormat>().Length;

    /// <summary>Whether textures of that format can be made and drawn into.</summary>
    public static bool Supports(PixelFormat format) => (uint)format < formatCount && Module<GraphicsState>.Current.Card?.CanDrawInto(format) != false;
    /// <summary>Whether depth runs from 1 to 0.</summary>
    public static bool ReversedDepth => false;
    /// <summary>Whether it is a phone's.</summary>
    public static bool IsMobile => false;
    /// <summary>Whether shadow maps must be sampled without filtering.</summary>
    public static bool PointShadows => false;
    /// <summary>The way of drawing.</summary>
    public static GraphicsKind Kind => GraphicsKind.OpenGl;
}

/// <summary>Ways of drawing.</summary>
public enum GraphicsKind
{
    /// <summary>OpenGL.</summary>
    OpenGl,
}
