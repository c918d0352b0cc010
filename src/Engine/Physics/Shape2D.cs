using Engine.Application;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>A flat shape that overlap questions find.</summary>
public sealed class Shape2D : Component
{
    /// <summary>A box, or a sphere for a circle.</summary>
    public ShapeKind Kind { get; set; }

    /// <summary>Its centre in the object.</summary>
    public Vector2 Offset { get; set; }

    /// <summary>The full size of a box.</summary>
    public Vector2 Size { get; set; } = Vector2.One;

    /// <summary>The radius of a circle.</summary>
    public float Radius { get; set; } = 0.5f;

    internal override void SwitchedOn() => Module<FlatShapes>.Current.Add(this);

    internal override void SwitchedOff() => Module<FlatShapes>.Current.Remove(this);
}
