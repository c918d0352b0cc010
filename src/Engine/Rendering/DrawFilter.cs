using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Which renderers are drawn; limits are included.</summary>
public struct DrawFilter
{
    /// <summary>All renderers.</summary>
    public DrawFilter() { }

    /// <summary>The lowest queue.</summary>
    public int QueueMin = 0;
    /// <summary>The highest queue.</summary>
    public int QueueMax = 5000;
    /// <summary>The layers.</summary>
    public LayerSet Layers = LayerSet.All;
    /// <summary>Bits of which a renderer needs one.</summary>
    public uint RenderingLayers = uint.MaxValue;
}
