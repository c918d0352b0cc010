using Engine.Application;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>Questions about the solid shapes of the scene, answered for where they stand now.</summary>
public static class Space3D
{
    /// <summary>The nearest shape that a ray meets; one that holds the origin is not met.</summary>
    public static bool Cast(Vector3 origin, Vector3 direction, float length, LayerSet layers, out Hit hit) =>
        Module<Solids>.Current.Cast(origin, direction, length, layers, out hit);
}

/// <summary>Where a ray met a shape.</summary>
public struct Hit
{
    /// <summary>The place.</summary>
    public Vector3 Point;
    /// <summary>The direction away from the surface.</summary>
    public Vector3 Normal;
    /// <summary>How far from the origin.</summary>
    public float Distance;
    /// <summary>The shape.</summary>
    public Shape3D Shape;
}
