using Engine.Hosting;
using Engine.Physics;
using Engine.Scene;

namespace Engine.Tests.Physics;

public sealed class TriggerTests
{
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

    [Fact]
    public void A_pooled_object_enters_again_where_it_returns()
    {
        using var host = new HeadlessHost();
        Shape3D hero = Add(ShapeKind.Box, default, Vector3.One), coin = Add(ShapeKind.Sphere, default, Vector3.One);
        coin.IsTrigger = true;
        Listener here = hero.SceneObject.Add<Listener>(), there = coin.SceneObject.Add<Listener>();
        host.Step();
        coin.SceneObject.Active = false;
        coin.SceneObject.Active = true;
        host.Step();
        Assert.Equal(["+Sphere", "-Sphere", "+Sphere"], here.Seen);
        Assert.Equal(["+Box", "+Box"], there.Seen);
    }

    /// <summary>Spheres that move, come and go, also from within their own listeners. The model is the distance between their centres.</summary>
    [Fact]
    public void Every_overlap_begins_and_ends_once_for_each_object()
    {
        foreach (int seed in Seeds.Many(20))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            var all = new List<Restless>();
            bool isCalm = false;
            for (int frame = 0; frame < 60; frame++)
            {
                isCalm = false;
                for (int i = random.Next(4); i > 0; i--)
                    Change();
                host.Step();
                isCalm = true;
                host.Step(frames: 2);
                all.RemoveAll(static one => one == null);
                foreach (Restless one in all.Where(one => one.Shape.IsActive))
                {
                    IEnumerable<Shape3D> near = all.Select(other => other.Shape).Where(other => other.IsActive && !ReferenceEquals(other, one.Shape)
                        && (other.IsTrigger || one.Shape.IsTrigger) && Vector3.Distance(other.Transform.Position, one.Transform.Position) < 1);
                    Assert.True(near.ToHashSet().SetEquals(one.Inside), $"Seed {seed}, frame {frame}");
                }
            }

            host.Dispose();
            Assert.Empty(host.Entries);

            void Change()
            {
                if (isCalm)
                    return;
                all.RemoveAll(static one => one == null);
                if (all.Count < 6)
                {
                    Restless made = Add(ShapeKind.Sphere, Place(), Vector3.One).SceneObject.Add<Restless>();
                    made.Shape.IsTrigger = random.Next(2) == 0;
                    made.Changes = () =>
                    {
                        if (random.Next(3) == 0)
                            Change();
                    };
                    all.Add(made);
                    return;
                }

                Restless one = all[random.Next(all.Count)];
                switch (random.Next(8))
                {
                    case 0:
                        EngineObject.Destroy(one.SceneObject);
                        break;
                    case 1:
                        EngineObject.DestroyNow(one.SceneObject);
                        break;
                    case 2 or 3:
                        one.SceneObject.Active = !one.SceneObject.Active;
                        break;
                    case 4:
                        one.Shape.Enabled = !one.Shape.Enabled;
                        break;
                    default:
                        one.Transform.Position = Place();
                        break;
                }
            }

            Vector3 Place() => new(random.NextSingle() * 3, random.NextSingle() * 2, 0);
        }
    }

    [Fact]
    public void Triggers_that_move_among_each_other_allocate_nothing()
    {
        using var host = new HeadlessHost();
        for (int i = 0; i < 170; i++)
            new SceneObject("coin").Add<Shape3D>().IsTrigger = true;
        host.Step();
        Assert.InRange(Allocations.Of(() =>
        {
            foreach (Shape3D shape in SceneObject.FindAll<Shape3D>())
                shape.Transform.Position += new Vector3(0, 0.01f, 0);
            host.Step();
        }, warmUp: 3), 0, 10_000);
    }

    private static Shape3D Add(ShapeKind kind, Vector3 place, Vector3 scale)
    {
        var o = new SceneObject(kind.ToString());
        o.Transform.Position = place;
        o.Transform.LocalScale = scale;
        Shape3D shape = o.Add<Shape3D>();
        shape.Kind = kind;
        return shape;
    }

    private sealed class Restless : StageBehaviour, ITriggerListener
    {
        [NotStored] public Action? Changes;

        public HashSet<Shape3D> Inside { get; } = [];

        public Shape3D Shape => field ??= SceneObject.Get<Shape3D>()!;

        public void TriggerEntered(Shape3D other)
        {
            Assert.True(Inside.Add(other), "entered twice");
            Changes?.Invoke();
        }

        public void TriggerLeft(Shape3D other)
        {
            Assert.True(Inside.Remove(other), "left without having entered");
            Changes?.Invoke();
        }

        protected override void OnDisabled() => Inside.Clear();
    }
}
