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
        foreach (float side in new[] { 1f, -1f })
        {
            Shape3D shape = Add(ShapeKind.Mesh, new(0, 0, 10), new(side * 4, 4, 2));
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

    private sealed class Listener : StageBehaviour, ITriggerListener
    {
        [NotStored] public readonly List<string> Seen = [];

        public void TriggerEntered(Shape3D other) => Seen.Add("+" + other.Name);
        public void TriggerLeft(Shape3D other) => Seen.Add("-" + other.Name);
    }

    [Fact]
    public void Triggers_notify_both_objects_on_enter_and_leave()
    {
        using var host = new HeadlessHost();
        Shape3D trigger = Add(ShapeKind.Box, default, new(2)),
            ball = Add(ShapeKind.Sphere, new(5, 0, 0), Vector3.One),
            wall = Add(ShapeKind.Box, new(0, 0, 0.5f), Vector3.One);
        trigger.IsTrigger = true;
        Listener here = trigger.SceneObject.Add<Listener>(), there = ball.SceneObject.Add<Listener>(), still = wall.SceneObject.Add<Listener>();
        host.Step(0.1f, 3);
        Assert.Equal(["+Box"], here.Seen);
        Assert.Equal(["+Box"], still.Seen);
        Assert.Empty(there.Seen);
        // The bounding boxes overlap, but the shapes don't.
        ball.Transform.Position = new(1.4f, 1.4f, 0);
        host.Step();
        Assert.Single(here.Seen);
        ball.Transform.Position = new(1.3f, 1.3f, 0);
        host.Step();
        ball.Transform.Position = new(5, 0, 0);
        Assert.False(Space3D.Cast(new(0, 9, 0), Vector3.UnitY, 1, LayerSet.All, out _));
        host.Step();
        Assert.Equal(["+Box", "+Sphere", "-Sphere"], here.Seen);
        Assert.Equal(["+Box", "-Box"], there.Seen);
        trigger.Size = new(float.NaN);
        host.Step();
        Assert.Equal("-Box", still.Seen[^1]);
    }
}
