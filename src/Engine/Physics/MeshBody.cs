using System.Runtime.CompilerServices;
using Engine.Graphics;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>A bounding volume tree of a mesh's triangles. It is in mesh space, so all shapes that use the mesh share it.</summary>
internal sealed class MeshBody
{
    private static readonly ConditionalWeakTable<Mesh, MeshBody> known = [];

    private readonly Vector3[] positions;
    private readonly int[] indices;
    private readonly DynamicTree tree = new(static (_, _) => false);
    private readonly List<IDynamicTreeProxy> near = [];

    private MeshBody(Mesh mesh)
    {
        (positions, indices) = (mesh.Positions, mesh.Triangles);
        for (int i = 0; i + 2 < indices.Length; i += 3)
        {
            var triangle = new Triangle(positions[indices[i]], positions[indices[i + 1]], positions[indices[i + 2]]);
            if (Vector3.Cross(triangle.B - triangle.A, triangle.C - triangle.A) != default)
                tree.AddProxy(triangle, active: false);
        }
    }

    public static MeshBody Of(Mesh mesh)
    {
        if (known.TryGetValue(mesh, out MeshBody? body) && body.positions == mesh.Positions && body.indices == mesh.Triangles)
            return body;
        body = new(mesh);
        known.AddOrUpdate(mesh, body);
        return body;
    }

    public bool RayCast(Body3D body, in JVector origin, in JVector direction, out JVector normal, out float lambda)
    {
        Matrix4 worldToLocal = WorldToMesh(body);
        if (!tree.RayCast(worldToLocal.Point(origin), worldToLocal.TransformVector(direction), null, null, out IDynamicTreeProxy? hit, out normal, out lambda))
            return false;
        Vector3 outward = ((Triangle)hit!).In(body.Place).Normal;
        normal = Vector3.Dot(outward, direction) > 0 ? -outward : outward;
        return true;
    }

    public bool Overlaps(Body3D body, Body3D other)
    {
        near.Clear();
        Box local = other.Bounds.Transformed(WorldToMesh(body));
        tree.Query(near, new JBoundingBox(local.Min, local.Max));
        foreach (IDynamicTreeProxy proxy in near)
        {
            Triangle triangle = ((Triangle)proxy).In(body.Place);
            if (other.Mesh is { } mesh ? mesh.Touches(other, triangle) : other.Touches(triangle))
                return true;
        }

        return false;
    }

    /// <summary>The inverse of a mesh's matrix. An axis with a scale of 0 counts as very thin, since a flat object has no inverse.</summary>
    private static Matrix4 WorldToMesh(Body3D body)
    {
        const float thickness = 0.0001f;
        Matrix4 place = body.Place;
        Scene.Transform transform = body.Shape.Transform;
        Thicken(0, Vector3.UnitX, transform.Right);
        Thicken(1, Vector3.UnitY, transform.Up);
        Thicken(2, Vector3.UnitZ, transform.Forward);
        return place.Inverse;

        void Thicken(int column, Vector3 axis, Vector3 way)
        {
            if (place.TransformVector(axis) == default)
                (place[0, column], place[1, column], place[2, column]) = (way.X * thickness, way.Y * thickness, way.Z * thickness);
        }
    }

    private bool Touches(Body3D body, Triangle other)
    {
        foreach (IDynamicTreeProxy proxy in tree.Proxies)
        {
            Triangle own = ((Triangle)proxy).In(body.Place);
            if (own.Bounds.Overlaps(other.Bounds) && NarrowPhase.Overlap(own, other, JQuaternion.Identity, JQuaternion.Identity, JVector.Zero, JVector.Zero))
                return true;
        }

        return false;
    }

    private sealed class Triangle(Vector3 a, Vector3 b, Vector3 c) : IDynamicTreeProxy, IRayCastable, ISupportMappable
    {
        public Vector3 A => a;
        public Vector3 B => b;
        public Vector3 C => c;

        public Vector3 Normal => Vector3.Normalize(Vector3.Cross(b - a, c - a));

        public Box Bounds { get; } = Box.Between(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));

        // Not from Bounds: its centre and extents are rounded, so a ray along the edge could pass between two neighbours.
        public JBoundingBox WorldBoundingBox => new(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));

        public JVector Velocity => default;

        int IDynamicTreeProxy.NodePtr { get; set; }

        int Jitter2.DataStructures.IPartitionedSetIndex.SetIndex { get; set; } = -1;

        public Triangle In(in Matrix4 place) => new(place.Point(a), place.Point(b), place.Point(c));

        /// <summary>Intersects a ray with the front face only, which has clockwise winding.</summary>
        public bool RayCast(in JVector origin, in JVector direction, out JVector normal, out float lambda)
        {
            Vector3 ab = b - a, ac = c - a, front = Vector3.Cross(ab, ac), toA = a - (Vector3)origin, d = direction;
            float depth = Vector3.Dot(d, front);
            (normal, lambda) = (front, Vector3.Dot(toA, front) / depth);
            if (depth >= 0 || lambda < 0)
                return false;
            // Barycentric coordinates, from scalar triple products.
            Vector3 side = Vector3.Cross(toA, d);
            float u = Vector3.Dot(ac, side) / depth, v = -Vector3.Dot(ab, side) / depth;
            const float tolerance = 1e-5f;
            return u >= -tolerance && v >= -tolerance && u + v <= 1 + tolerance;
        }

        public void SupportMap(in JVector direction, out JVector result)
        {
            float da = Vector3.Dot(direction, a), db = Vector3.Dot(direction, b), dc = Vector3.Dot(direction, c);
            result = da >= db && da >= dc ? a : db >= dc ? b : c;
        }

        public void GetCenter(out JVector point) => point = (a + b + c) / 3;
    }
}
