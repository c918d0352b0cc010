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
        // Calculated from the point nearest to the centre, because a distant origin would cost precision.
        Vector3 way = direction, start = origin;
        float ahead = Vector3.Dot(center - start, way);
        Vector3 from = start + way * ahead - center;
        float? hit = radius > 0 ? CastAtCapsule(from, way, out Vector3 face) : CastAtBox(from, way, out face);
        (lambda, normal) = (hit.GetValueOrDefault() + ahead, face);
        // A ray that starts inside the shape enters it behind its origin and doesn't count as a hit.
        return hit != null && lambda > 0;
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

    /// <summary>Where a line through a point relative to the centre enters the box; null if it misses.</summary>
    private float? CastAtBox(Vector3 from, Vector3 way, out Vector3 normal)
    {
        normal = default;
        float enter = float.NegativeInfinity, exit = float.PositiveInfinity;
        // A flat box has an axis of length 0, which any direction across the other two can stand for.
        Vector3 a = Or(x, y, z), b = Or(y, z, x), c = Or(z, x, y);
        return Clip(Vector3.Cross(b, c), x, ref normal) && Clip(Vector3.Cross(c, a), y, ref normal) && Clip(Vector3.Cross(a, b), z, ref normal) ? enter : null;

        static Vector3 Or(Vector3 axis, Vector3 next, Vector3 last) => axis == default ? Vector3.Cross(next, last) : axis;

        // Keeps the part of the line between the two sides across an axis.
        bool Clip(Vector3 side, Vector3 axis, ref Vector3 normal)
        {
            float speed = Vector3.Dot(way, side), place = Vector3.Dot(from, side), reach = Math.Abs(Vector3.Dot(axis, side));
            if (speed == 0)
                return Math.Abs(place) <= reach && side != default;
            float first = (-place - Math.Sign(speed) * reach) / speed;
            if (first > enter)
                (enter, normal) = (first, speed > 0 ? -side : side);
            exit = Math.Min(exit, (Math.Sign(speed) * reach - place) / speed);
            return enter <= exit;
        }
    }

    /// <summary>The same for a capsule, or a sphere if it has no height.</summary>
    private float? CastAtCapsule(Vector3 from, Vector3 way, out Vector3 normal)
    {
        float height = y.Length();
        Vector3 up = height > 0 ? y / height : default;
        // First the side, seen along the axis, then the end towards which the line leaves it.
        Vector3 flatWay = way - up * Vector3.Dot(way, up), flatFrom = from - up * Vector3.Dot(from, up);
        float end = -Math.Sign(Vector3.Dot(way, up)) * height;
        if (flatWay.LengthSquared() > 1e-12f)
        {
            if (Enter(flatFrom, flatWay) is not { } side)
            {
                normal = default;
                return null;
            }

            float level = Vector3.Dot(from + way * side, up);
            if (Math.Abs(level) <= height && height > 0)
            {
                normal = flatFrom + flatWay * side;
                return side;
            }

            end = level < 0 ? -height : height;
        }

        Vector3 fromEnd = from - up * end;
        float? hit = Enter(fromEnd, way);
        normal = fromEnd + way * hit.GetValueOrDefault();
        return hit;

        // Where the line enters a circle or sphere around the origin.
        float? Enter(Vector3 from, Vector3 way)
        {
            float speed = way.LengthSquared(), towards = Vector3.Dot(from, way);
            float root = towards * towards - speed * (from.LengthSquared() - radius * radius);
            return root >= 0 ? (-towards - MathF.Sqrt(root)) / speed : null;
        }
    }

    public bool Touches<T>(in T other) where T : ISupportMappable =>
        NarrowPhase.Overlap(this, other, JQuaternion.Identity, JQuaternion.Identity, JVector.Zero, JVector.Zero);
}
