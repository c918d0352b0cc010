using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>A 3D collider, used for triggers and for the raycasts of <see cref="Space3D"/>.</summary>
public sealed class Shape3D : Component
{
    // Separate from Body: refreshing that one here would hide a move from the broad-phase tree.
    private Body3D? measured;

    /// <summary>The collider's geometry.</summary>
    public ShapeKind Kind { get; set => Change(ref field, value); }

    /// <summary>The centre in the object's local space.</summary>
    public Vector3 Center { get; set => Change(ref field, value); }

    /// <summary>The full size of a box.</summary>
    public Vector3 Size { get; set => Change(ref field, value); } = Vector3.One;

    /// <summary>The radius of a sphere or capsule.</summary>
    public float Radius { get; set => Change(ref field, value); } = 0.5f;

    /// <summary>The full height of a capsule, along the local y axis.</summary>
    public float Height { get; set => Change(ref field, value); } = 2;

    /// <summary>The mesh of a mesh collider. Rays hit front faces only.</summary>
    public Mesh? Mesh { get; set => Change(ref field, value); }

    /// <summary>Whether overlaps with other shapes are reported to the <see cref="ITriggerListener"/> components on both objects.</summary>
    public bool IsTrigger { get; set => Change(ref field, value); }

    /// <summary>The axis-aligned bounding box in world space.</summary>
    public Box Bounds
    {
        get
        {
            measured ??= new(this);
            measured.Refresh(isChanged: true);
            return measured.Bounds;
        }
    }

    internal Body3D? Body { get; set; }

    /// <summary>True if the shape's properties have changed since <see cref="Body"/> was last refreshed.</summary>
    internal bool IsStale { get; set; }

    internal override void SwitchedOn() => Module<CollisionWorld3D>.Current.Add(this);

    internal override void SwitchedOff() => Module<CollisionWorld3D>.Current.Remove(this);

    private void Change<T>(ref T field, T value)
    {
        field = value;
        IsStale = true;
        if (IsAwake)
            Module<CollisionWorld3D>.Current.NoteChange();
    }
}

/// <summary>The geometry of a collider.</summary>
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
