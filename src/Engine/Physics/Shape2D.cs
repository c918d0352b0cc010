using Engine.Application;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>A 2D collider in the xy plane, found by the queries of <see cref="Space2D"/>.</summary>
public sealed class Shape2D : Component
{
    /// <summary>Box for a rectangle; any other kind is treated as a circle.</summary>
    public ShapeKind Kind { get; set; }

    /// <summary>The centre in the object's local space.</summary>
    public Vector2 Offset { get; set; }

    /// <summary>The full size of a box.</summary>
    public Vector2 Size { get; set; } = Vector2.One;

    /// <summary>The radius of a circle.</summary>
    public float Radius { get; set; } = 0.5f;

    internal override void SwitchedOn() => Module<CollisionWorld2D>.Current.Add(this);

    internal override void SwitchedOff() => Module<CollisionWorld2D>.Current.Remove(this);
}
