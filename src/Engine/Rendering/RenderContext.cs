using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Draws renderers inside a pass.</summary>
public sealed class RenderContext
{
    internal RenderContext() { }

    /// <summary>Finds the renderers inside a space.</summary>
    public CullResult Cull(in Culling culling) => new();

    /// <summary>Draws those that pass a filter.</summary>
    public void Draw(CullResult list, in DrawSettings settings, in DrawFilter filter) { }
}

/// <summary>Which passes of the materials are drawn, and in which order the renderers come.</summary>
public struct DrawSettings
{
    /// <summary>Draws the passes of one tag.</summary>
    public DrawSettings(string tag, SortOrder order) { }

    /// <summary>Adds a further tag at a place in the list.</summary>
    public void SetTag(int index, string tag) { }

    /// <summary>Draws all with this material instead of their own.</summary>
    public Material? Override;
    /// <summary>The pass of that material.</summary>
    public int OverridePass;
}

/// <summary>An order of renderers.</summary>
public enum SortOrder
{
    /// <summary>By queue, then from near to far.</summary>
    Opaque,
    /// <summary>By order, then queue, then from far to near.</summary>
    Transparent,
}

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
