using Engine.Graphics;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>A solid shape that casts find.</summary>
public sealed class Shape3D : Component
{
    /// <summary>What it looks like.</summary>
    public ShapeKind Kind { get; set; }

    /// <summary>Its centre in the object.</summary>
    public Vector3 Center { get; set; }

    /// <summary>The full size of a box.</summary>
    public Vector3 Size { get; set; } = Vector3.One;

    /// <summary>The radius of a sphere or capsule.</summary>
    public float Radius { get; set; } = 0.5f;

    /// <summary>The full height of a capsule, which stands along y.</summary>
    public float Height { get; set; } = 2;

    /// <summary>The triangles of a mesh shape; they are hit from the front only.</summary>
    public Mesh? Mesh { get; set; }

    /// <summary>Whether it only tells listeners who comes and goes.</summary>
    public bool IsTrigger { get; set; }

    /// <summary>The box in the world that holds it.</summary>
    public Box Bounds => default;
}

/// <summary>The kinds of shapes.</summary>
public enum ShapeKind
{
    /// <summary>A box.</summary>
    Box,
    /// <summary>A sphere, or a circle.</summary>
    Sphere,
    /// <summary>A capsule along y.</summary>
    Capsule,
    /// <summary>The triangles of a mesh.</summary>
    Mesh,
}
