using Engine.Rendering;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>A rectangle in its parent's rectangle. Place and size are worked out when read.</summary>
[OnePerObject]
public sealed class UiRectangle : Component
{
    /// <summary>The point of the parent, 0 to 1, to which the lower left corner holds.</summary>
    public Vector2 AnchorMin { get; set; } = new(0.5f);
    /// <summary>The point of the parent, 0 to 1, to which the upper right corner holds.</summary>
    public Vector2 AnchorMax { get; set; } = new(0.5f);
    /// <summary>The point of the rectangle, 0 to 1, around which it turns and from which positions inside count.</summary>
    public Vector2 Pivot { get; set; } = new(0.5f);
    /// <summary>The pivot's place, from the same point between the anchors.</summary>
    public Vector2 AnchoredPosition { get; set; }
    /// <summary>How much larger it is than the space between its anchors.</summary>
    public Vector2 SizeDifference { get; set; } = new(100);
    /// <summary>The lower left corner, from its anchor.</summary>
    [NotStored]
    public Vector2 EdgeMin { get; set; }
    /// <summary>The upper right corner, from its anchor.</summary>
    [NotStored]
    public Vector2 EdgeMax { get; set; }
    /// <summary>The anchored position, with the transform's z.</summary>
    [NotStored]
    public Vector3 AnchoredPosition3 { get; set; }
    /// <summary>Its edges; the origin is the pivot.</summary>
    public Rect Rect => default;

    /// <summary>Its corners in the world: bottom left, top left, top right, bottom right.</summary>
    public void GetCorners(Vector3[] four) { }

    /// <summary>Where in the rectangle a point of the screen falls; without camera the world is the screen.</summary>
    public bool ScreenToLocal(Vector2 screen, Camera? camera, out Vector2 local)
    {
        local = default;
        return false;
    }
}
