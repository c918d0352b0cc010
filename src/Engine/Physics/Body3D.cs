using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>A collider in world space: a centre and half axes, inflated by a radius, or else a mesh.</summary>
internal sealed class Body3D(Shape3D shape) : IDynamicTreeProxy, IRayCastable, ISupportMappable
{
    // Beyond this distance the broad-phase tree loses precision, so the shape is treated as infinite and ignored.
    private const float MaxDistance = 1e9f;

    private Vector3 center, x, y, z;
    private float radius;
    private Matrix4 place;

    public Shape3D Shape => shape;

    /// <summary>The triangles of a mesh collider; null for other kinds.</summary>
    public MeshBody? Mesh { get; private set; }

    public Matrix4 Place => place;

    /// <summary>False if the body must be ignored: its bounds are huge or NaN, or its mesh is missing.</summary>
    public bool IsFinite { get; private set; }

    /// <summary>Whether the body is in the broad-phase tree.</summary>
    public bool IsListed { get; set; }

    public Box Bounds { get; private set; }

    public JBoundingBox WorldBoundingBox => new(Bounds.Min, Bounds.Max);

    public JVector Velocity => default;

    int IDynamicTreeProxy.NodePtr { get; set; }

    int Jitter2.DataStructures.IPartitionedSetIndex.SetIndex { get; set; } = -1;

    /// <summary>Updates the body from the shape's transform and properties. Returns false if nothing has changed.</summary>
    public bool Refresh(bool isChanged)
    {
        Matrix4 now = shape.Transform.LocalToWorld;
        if (!isChanged && now == place)
            return false;
        place = now;
        Vector3 scale = Vector3.Abs(now.Scale);
        center = now.Point(shape.Center);
        x = default;
        y = default;
        z = default;
        radius = 0;
        Mesh = null;
        switch (shape.Kind)
        {
            case ShapeKind.Box:
                Vector3 half = Vector3.Abs(shape.Size) * 0.5f;
                x = now.TransformVector(new(half.X, 0, 0));
                y = now.TransformVector(new(0, half.Y, 0));
                z = now.TransformVector(new(0, 0, half.Z));
                break;
            case ShapeKind.Sphere:
                radius = shape.Radius * Math.Max(scale.X, Math.Max(scale.Y, scale.Z));
                break;
            case ShapeKind.Capsule:
                radius = shape.Radius * Math.Max(scale.X, scale.Z);
                float straight = Math.Max(0, shape.Height * scale.Y * 0.5f - radius);
                y = Vector3.Transform(new(0, straight, 0), shape.Transform.Rotation);
                break;
            case ShapeKind.Mesh when shape.Mesh != null:
                Mesh = MeshBody.Of(shape.Mesh);
                Box local = shape.Mesh.Bounds;
                x = now.TransformVector(new(local.Extents.X, 0, 0));
                y = now.TransformVector(new(0, local.Extents.Y, 0));
                z = now.TransformVector(new(0, 0, local.Extents.Z));
                center = now.Point(local.Center);
                break;
        }

        Bounds = new(center, Vector3.Abs(x) + Vector3.Abs(y) + Vector3.Abs(z) + new Vector3(radius));
        float far = Math.Max(Bounds.Extents.Length(), Bounds.Center.Length());
        IsFinite = far < MaxDistance && (shape.Kind != ShapeKind.Mesh || Mesh != null);
        return true;
    }

    public bool RayCast(in JVector origin, in JVector direction, out JVector normal, out float lambda)
    {
        if (Mesh is { } mesh)
            return mesh.RayCast(this, origin, direction, out normal, out lambda);
        if (!NarrowPhase.RayCast(this, origin, direction, out lambda, out normal))
            return false;
        // A ray that starts inside the shape has a zero normal and doesn't count as a hit. One that passes a box can seem to hit it far behind.
        const float tolerance = 0.01f;
        return normal.LengthSquared() > 0 && Bounds.Overlaps(new(origin + lambda * direction, new(tolerance)));
    }

    public void SupportMap(in JVector direction, out JVector result)
    {
        Vector3 d = direction, point = center;
        point += Vector3.Dot(d, x) < 0 ? -x : x;
        point += Vector3.Dot(d, y) < 0 ? -y : y;
        point += Vector3.Dot(d, z) < 0 ? -z : z;
        if (radius > 0 && d != default)
            point += Vector3.Normalize(d) * radius;
        result = point;
    }

    public void GetCenter(out JVector point) => point = center;

    /// <summary>Whether the bodies overlap. A mesh is hollow: only its triangles count.</summary>
    public bool Overlaps(Body3D other)
    {
        if (!IsFinite || !other.IsFinite || !Bounds.Overlaps(other.Bounds))
            return false;
        if (Mesh is { } mesh)
            return mesh.Overlaps(this, other);
        return other.Mesh is { } otherMesh ? otherMesh.Overlaps(other, this) : Touches(other);
    }

    public bool Touches<T>(in T other) where T : ISupportMappable =>
        NarrowPhase.Overlap(this, other, JQuaternion.Identity, JQuaternion.Identity, JVector.Zero, JVector.Zero);
}
