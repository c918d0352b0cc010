using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Which renderers are drawn; limits are included.</summary>
public struct DrawFilter
{
    /// <summary>The highest queue that counts as opaque.</summary>
    public const int LastOpaque = 2500;

    /// <summary>All renderers.</summary>
    public DrawFilter() { }

    /// <summary>All opaque renderers.</summary>
    public static DrawFilter Opaque => new() { QueueMax = LastOpaque };

    /// <summary>All renderers between two queues, given in either order.</summary>
    public static DrawFilter Between(int queue, int otherQueue) => new() { QueueMin = Math.Min(queue, otherQueue), QueueMax = Math.Max(queue, otherQueue) };

    /// <summary>The lowest queue.</summary>
    public int QueueMin = 0;
    /// <summary>The highest queue.</summary>
    public int QueueMax = 5000;
    /// <summary>The layers.</summary>
    public LayerSet Layers = LayerSet.All;
    /// <summary>Bits of which a renderer needs one.</summary>
    public uint RenderingLayers = uint.MaxValue;
}
