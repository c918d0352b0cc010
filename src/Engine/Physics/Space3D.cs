using Engine.Application;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>Queries against the active 3D colliders, at their current positions.</summary>
public static class Space3D
{
    /// <summary>Casts a ray and reports the nearest hit, triggers included; false if there is none. Ignores shapes that contain the origin.</summary>
    public static bool Cast(Vector3 origin, Vector3 direction, float length, LayerSet layers, out Hit hit) =>
        Module<CollisionWorld3D>.Current.Cast(origin, direction, length, layers, out hit);
}

/// <summary>The result of a raycast.</summary>
public struct Hit
{
    /// <summary>The hit point in world space.</summary>
    public Vector3 Point;
    /// <summary>The unit surface normal at the hit point.</summary>
    public Vector3 Normal;
    /// <summary>The distance from the ray's origin.</summary>
    public float Distance;
    /// <summary>The collider that was hit.</summary>
    public Shape3D Shape;
}
