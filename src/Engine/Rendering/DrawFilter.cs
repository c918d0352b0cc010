using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Selects the renderers to draw by render queue and layer. The queue limits are inclusive.</summary>
public struct DrawFilter
{
    /// <summary>The highest queue that counts as opaque.</summary>
    public const int LastOpaque = 2500;

    /// <summary>Creates a filter that accepts all renderers.</summary>
    public DrawFilter() { }

    /// <summary>All opaque renderers.</summary>
    public static DrawFilter Opaque => new() { QueueMax = LastOpaque };

    /// <summary>All renderers between two queues, given in either order.</summary>
    public static DrawFilter Between(int queue, int otherQueue) => new() { QueueMin = Math.Min(queue, otherQueue), QueueMax = Math.Max(queue, otherQueue) };

    /// <summary>The lowest render queue to draw.</summary>
    public int QueueMin = 0;
    /// <summary>The highest render queue to draw.</summary>
    public int QueueMax = 5000;
    /// <summary>The object layers to draw.</summary>
    public LayerSet Layers = LayerSet.All;
    /// <summary>A mask that must share at least one bit with <see cref="Renderer.RenderingLayers"/>.</summary>
    public uint RenderingLayers = uint.MaxValue;
}
