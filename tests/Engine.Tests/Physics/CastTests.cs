using Engine.Graphics;
using Engine.Hosting;
using Engine.Physics;
using Engine.Scene;

namespace Engine.Tests.Physics;

public sealed class CastTests
{
    private static Shape3D Add(ShapeKind kind, Vector3 place, Vector3 scale)
    {
        var o = new SceneObject(kind.ToString());
        o.Transform.Position = place;
        o.Transform.LocalScale = scale;
        Shape3D shape = o.Add<Shape3D>();
        shape.Kind = kind;
        return shape;
    }

    [Theory]
    [InlineData(ShapeKind.Box, 1, 1, 1, 9.5)]
    [InlineData(ShapeKind.Box, 1, 1, -4, 8)]
    [InlineData(ShapeKind.Box, 1, 1, 0, 10)]
    [InlineData(ShapeKind.Sphere, 1, 3, 1, 8.5)]
    [InlineData(ShapeKind.Capsule, 1, 1, 2, 9)]
    public void A_ray_hits_each_kind_of_shape_at_its_scaled_size(ShapeKind kind, float x, float y, float z, float distance)
    {
        using var host = new HeadlessHost();
        Shape3D shape = Add(kind, new(0, 0, 10), new(x, y, z));
        Assert.True(Space3D.Cast(default, Vector3.UnitZ * 3, 100, LayerSet.All, out Hit hit));
        Assert.Same(shape, hit.Shape);
        Assert.Equal(distance, hit.Distance, 3);
        Assert.True((hit.Normal + Vector3.UnitZ).Length() < 0.01f);
        Assert.False(Space3D.Cast(default, Vector3.UnitZ, distance - 0.1f, LayerSet.All, out _));
        Assert.False(Space3D.Cast(new(0, 0, 10.01f), Vector3.UnitX, 100, LayerSet.All, out _) && z != 0);
    }

    [Fact]
    public void A_stretched_parent_stretches_a_lying_capsule_along_its_length()
    {
        using var host = new HeadlessHost();
        Shape3D capsule = Add(ShapeKind.Capsule, default, Vector3.One);
        var parent = new SceneObject("parent").Transform;
        parent.LocalScale = new(3, 1, 1);
        capsule.Transform.SetParent(parent, keepWorld: false);
        capsule.Transform.LocalAngles = new(0, 0, 90);
        Assert.True(Space3D.Cast(new(2.8f, 9, 0), -Vector3.UnitY, 100, LayerSet.All, out _));
        Assert.False(Space3D.Cast(new(0, 9, 0.6f), -Vector3.UnitY, 100, LayerSet.All, out _));
    }

    /// <summary>Rays of unlimited length past a shape. The model searches for the point of the ray that is nearest to the shape's core.</summary>
    [Theory]
    [InlineData(ShapeKind.Box)]
    [InlineData(ShapeKind.Sphere)]
    [InlineData(ShapeKind.Capsule)]
    public void A_ray_of_unlimited_length_hits_only_what_is_in_its_way(ShapeKind kind)
    {
        using var host = new HeadlessHost();
        foreach (int seed in Seeds.Many(5))
        {
            var random = new Random(seed);
            int hits = 0;
            Shape3D shape = Add(kind, default, Vector3.One);
            for (int i = 0; i < 500; i++)
            {
                Transform t = shape.Transform;
                t.Position = Within(10);
                t.Angles = Within(720);
                t.LocalScale = new(random.Next(2) * 2 - 1, 2, 1);
                Vector3 origin = Within(60), way = Vector3.Normalize(t.Position + Within(5) - origin);
                if (Penetration(0) > -0.01f)
                    continue;
                float low = 0, high = 100;
                for (int step = 0; step < 60; step++)
                {
                    float left = low + (high - low) / 3, right = high - (high - low) / 3;
                    (low, high) = Penetration(left) > Penetration(right) ? (low, right) : (left, high);
                }

                float deepest = Penetration(low);
                bool isHit = Space3D.Cast(origin, way, float.PositiveInfinity, LayerSet.All, out Hit hit);
                if (MathF.Abs(deepest) < 0.001f)
                    continue;
                Assert.True(deepest > 0 == isHit, $"Seed {seed}, ray {i}: {deepest}");
                if (!isHit)
                    continue;
                hits++;
                Assert.InRange(Penetration(hit.Distance), -0.001f, 0.001f);
                Assert.InRange(hit.Distance, 0, low);
                Assert.Equal(1, hit.Normal.Length(), 0.001f);
                Assert.True(Vector3.Dot(hit.Normal, way) < 0);
                Assert.True(Depth(hit.Point - hit.Normal * 0.01f) > 0 && Depth(hit.Point + hit.Normal * 0.01f) < 0);

                float Penetration(float distance) => Depth(origin + way * distance);

                float Depth(Vector3 point)
                {
                    Vector3 local = Vector3.Abs(t.ToLocal(point) * t.LocalScale);
                    Vector3 gap = new Vector3(0.5f, 1, 0.5f) - local;
                    return kind switch
                    {
                        ShapeKind.Box => Math.Min(gap.X, Math.Min(gap.Y, gap.Z)),
                        ShapeKind.Sphere => 1 - local.Length(),
                        _ => 0.5f - (local with { Y = Math.Max(0, local.Y - 1.5f) }).Length(),
                    };
                }
            }

            Assert.InRange(hits, 20, 480);
            EngineObject.DestroyNow(shape.SceneObject);

            Vector3 Within(float size) => new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * size;
        }
    }

    [Fact]
    public void A_ray_hits_the_nearest_active_shape_in_the_layers_at_its_current_position()
    {
        using var host = new HeadlessHost();
        Shape3D near = Add(ShapeKind.Box, new(0, 0, 5), Vector3.One), far = Add(ShapeKind.Sphere, new(0, 0, 9), Vector3.One);
        near.SceneObject.Layer = 3;
        Assert.Same(near, Look());
        Assert.True(Space3D.Cast(default, Vector3.UnitZ, 100, LayerSet.Of("Default"), out Hit hit));
        Assert.Same(far, hit.Shape);
        near.Transform.Position += Vector3.UnitX * 3;
        Assert.Same(far, Look());
        near.Size = new(8, 1, 1);
        Assert.Same(near, Look());
        near.SceneObject.Active = false;
        Assert.Same(far, Look());
        near.SceneObject.Active = true;
        Assert.Same(near, Look());
        near.Size = new(float.PositiveInfinity, 1, 1);
        Assert.Same(far, Look());
        EngineObject.Destroy(far.SceneObject);
        Assert.Null(Look());
        Assert.Equal(near.Transform.Position, near.Bounds.Center);

        static Shape3D? Look() => Space3D.Cast(default, Vector3.UnitZ, 100, LayerSet.All, out Hit hit) ? hit.Shape : null;
    }

    [Fact]
    public void A_ray_hits_only_front_faces_even_of_a_mirrored_mesh()
    {
        using var host = new HeadlessHost();
        // The winding is clockwise when seen from -z.
        var mesh = new Mesh { Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)], Triangles = [0, 1, 2, 0, 2, 3] };
        foreach (Vector3 scale in new Vector3[] { new(4, 4, 2), new(-4, 4, 2), new(4, 4, 0), new(-4, 4, 0) })
        {
            Shape3D shape = Add(ShapeKind.Mesh, new(0, 0, 10), scale);
            shape.Mesh = mesh;
            Assert.True(Space3D.Cast(new(3, 3, 0), Vector3.UnitZ, 100, LayerSet.All, out Hit hit));
            Assert.Equal(10, hit.Distance, 4);
            Assert.Equal(-1, hit.Normal.Z, 4);
            Assert.False(Space3D.Cast(new(3, 3, 20), -Vector3.UnitZ, 100, LayerSet.All, out _));
            Assert.False(Space3D.Cast(new(5, 3, 0), Vector3.UnitZ, 100, LayerSet.All, out _));
            EngineObject.DestroyNow(shape.SceneObject);
        }
    }

    [Fact]
    public void Rays_do_not_fall_between_the_triangles_of_a_ground()
    {
        const int rows = 30;
        const float cell = 0.3f;
        using var host = new HeadlessHost();
        Shape3D ground = Add(ShapeKind.Mesh, default, Vector3.One);
        ground.Mesh = new Mesh
        {
            Positions = [.. Enumerable.Range(0, rows * rows).Select(i => new Vector3(i % rows * cell, 0, i / rows * cell))],
            Triangles = [.. Enumerable.Range(0, rows * (rows - 1)).Where(i => i % rows < rows - 1)
                .SelectMany(i => new[] { i, i + rows, i + rows + 1, i, i + rows + 1, i + 1 })],
        };
        Vector3[] inside = [.. ground.Mesh.Positions.Where((_, i) => i % rows is > 0 and < rows - 1 && i / rows is > 0 and < rows - 1)];
        var random = new Random(1);
        Assert.DoesNotContain(inside, corner => !Hits(corner, new(0, 50, 0)));
        Assert.DoesNotContain(inside, corner => !Hits(corner, new(random.NextSingle() * 20, 15, random.NextSingle() * 20)));

        static bool Hits(Vector3 point, Vector3 above) => Space3D.Cast(point + above, -above, 100, LayerSet.All, out _);
    }

    [Fact]
    public void Overlap_queries_return_2D_shapes_in_creation_order()
    {
        using var host = new HeadlessHost();
        Shape2D box = Flat("box", ShapeKind.Box, new(0, 0)),
            turned = Flat("turned", ShapeKind.Box, new(3, 0)),
            circle = Flat("circle", ShapeKind.Sphere, new(6, 0));
        turned.Transform.Angles = new(0, 0, 45);
        circle.Transform.LocalScale = new(2);
        circle.SceneObject.Layer = 1;

        Assert.Equal([box, turned, circle], Space2D.OverlapBox(new(3, 0), new(6, 0.1f), 0, LayerSet.All));
        Assert.Equal([box, turned], Space2D.OverlapBox(new(3, 0), new(6, 0.1f), 0, new(1)));
        Assert.Equal([turned], Space2D.OverlapBox(new(3, 0), new(6, 0.1f), 90, LayerSet.All));
        // The rotated box extends 0.707 to the left; unrotated it would extend only 0.5.
        Assert.Equal([turned], Space2D.OverlapCircle(new(2.2f, 0), 0.1f, LayerSet.All));
        Assert.Empty(Space2D.OverlapCircle(new(0.6f, 0.6f), 0.14f, LayerSet.All));
        Assert.Equal([box], Space2D.OverlapCircle(new(0.6f, 0.6f), 0.15f, LayerSet.All));
        Assert.Equal([circle], Space2D.OverlapCircle(new(8, 0), 1, LayerSet.All));
        var two = new Shape2D[2];
        Assert.Equal(2, Space2D.OverlapBox(new(3, 0), new(6, 0.1f), 0, LayerSet.All, two));
        Assert.Equal([box, turned], two);

        static Shape2D Flat(string name, ShapeKind kind, Vector2 place)
        {
            var o = new SceneObject(name);
            o.Transform.Position = new(place, 5);
            Shape2D shape = o.Add<Shape2D>();
            shape.Kind = kind;
            return shape;
        }
    }
}
