using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>A solid shape that casts find.</summary>
public sealed class Shape3D : Component
{
    // Apart from Body: refreshing that one would hide a move from the search tree.
    private SolidBody? measured;

    /// <summary>What it looks like.</summary>
    public ShapeKind Kind { get; set => Change(ref field, value); }

    /// <summary>Its centre in the object.</summary>
    public Vector3 Center { get; set => Change(ref field, value); }

    /// <summary>The full size of a box.</summary>
    public Vector3 Size { get; set => Change(ref field, value); } = Vector3.One;

    /// <summary>The radius of a sphere or capsule.</summary>
    public float Radius { get; set => Change(ref field, value); } = 0.5f;

    /// <summary>The full height of a capsule, which stands along y.</summary>
    public float Height { get; set => Change(ref field, value); } = 2;

    /// <summary>The triangles of a mesh shape; they are hit from the front only.</summary>
    public Mesh? Mesh { get; set => Change(ref field, value); }

    /// <summary>Whether it also tells the <see cref="ITriggerListener"/>s on both objects what comes into it and goes out.</summary>
    public bool IsTrigger { get; set => Change(ref field, value); }

    /// <summary>The box in the world that holds it.</summary>
    public Box Bounds
    {
        get
        {
            measured ??= new(this);
            measured.Refresh(isChanged: true);
            return measured.Bounds;
        }
    }

    internal SolidBody? Body { get; set; }

    /// <summary>Its measures have changed since its body was made.</summary>
    internal bool IsStale { get; set; }

    internal override void SwitchedOn() => Module<Solids>.Current.Add(this);

    internal override void SwitchedOff() => Module<Solids>.Current.Remove(this);

    private void Change<T>(ref T field, T value)
    {
        field = value;
        IsStale = true;
        if (IsAwake)
            Module<Solids>.Current.NoteChange();
    }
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
