using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Scene;

public sealed class TransformTests
{
    [Fact]
    public void An_object_that_spins_for_ten_hours_keeps_its_shape()
    {
        using var host = new HeadlessHost();
        Transform wheel = new SceneObject("wheel").Transform;
        Quaternion step = Rotations.FromEuler(new(0, 1.5f, 0));
        for (int frame = 0; frame < 10 * 3600 * 60; frame++)
            wheel.Rotation *= step;
        for (int frame = 0; frame < 240; frame++)
        {
            wheel.Rotation *= step;
            Assert.Equal(1, wheel.ToWorld(Vector3.UnitX).Length(), 0.01f);
        }
    }

    [Fact]
    public void An_object_in_a_mirrored_one_looks_at_its_target()
    {
        using var host = new HeadlessHost();
        Transform hero = new SceneObject("hero").Transform, eye = new SceneObject("eye", hero).Transform;
        hero.LocalScale = new(-1, 1, 1);
        eye.LookAt(new(10, 0, 0));
        Assert.Equal(1, eye.ToWorld(Vector3.UnitZ).X, 0.001f);
        Assert.Equal(1, eye.Forward.X, 0.001f);
    }

    [Fact]
    public void An_object_in_a_flat_one_can_be_moved()
    {
        using var host = new HeadlessHost();
        Transform panel = new SceneObject("panel").Transform, icon = new SceneObject("icon", panel).Transform;
        panel.LocalScale = new(2, 2, 0);
        icon.Position = new(3, 4, 0);
        Assert.Equal(new(3, 4, 0), icon.Position);
        panel.LocalAngles = new(0, 90, 0);
        icon.Position = new(0, 4, 3);
        Assert.Equal(0, Vector3.Distance(new(0, 4, 3), icon.Position), 0.0001f);
    }

    [Fact]
    public void An_object_put_into_a_closed_panel_shows_once_it_opens()
    {
        using var host = new HeadlessHost();
        Transform panel = new SceneObject("panel").Transform, icon = new SceneObject("icon").Transform;
        icon.LocalScale = new(3);
        panel.LocalScale = default;
        icon.SetParent(panel, keepWorld: true);
        Assert.Equal(default, icon.WorldScale);
        panel.LocalScale = Vector3.One;
        Assert.Equal(new(3), icon.WorldScale);
    }

    [Fact]
    public void An_object_turned_by_right_angles_keeps_its_shape_between_stretched_parents()
    {
        foreach (int seed in Seeds.Many(30))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            Transform[] all = [.. Enumerable.Range(0, 4).Select(i => new SceneObject($"{i}").Transform)];
            for (int step = 0; step < 50; step++)
            {
                Transform t = all[random.Next(all.Length)];
                t.LocalAngles = new Vector3(random.Next(4), random.Next(4), random.Next(4)) * 90;
                t.LocalScale = new(random.Next(1, 4), -random.Next(1, 4), random.Next(1, 4));
                t.LocalPosition = new(random.Next(5), random.Next(5), 0);
                Transform moved = all[random.Next(all.Length)], parent = all[random.Next(all.Length)];
                Matrix4 before = moved.LocalToWorld;
                moved.SetParent(parent.IsWithin(moved) ? null : parent, keepWorld: true);
                Near(before.Columns, moved.LocalToWorld.Columns, seed);
            }
        }
    }

    [Fact]
    public void A_pose_that_is_not_finite_is_refused_and_reported_once()
    {
        using var host = new HeadlessHost();
        Transform t = new SceneObject("ball").Transform;
        t.LocalPosition = new(1, 2, 3);
        t.Position += new Vector3(0, float.NaN, 0);
        t.Rotation *= new Quaternion(0, 0, float.PositiveInfinity, 0);
        t.LocalScale *= float.NegativeInfinity;
        Assert.Equal((new(1, 2, 3), Quaternion.Identity, Vector3.One), (t.Position, t.Rotation, t.LocalScale));
        Assert.Single(host.Entries);
    }

    /// <summary>Random moves in a tree with rotated, mirrored and flat parents. The model is a plain matrix for each object.</summary>
    [Fact]
    public void Random_moves_give_the_same_places_as_plain_matrices()
    {
        foreach (int seed in Seeds.Many(30))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            Transform[] all = [.. Enumerable.Range(0, 8).Select(i => new SceneObject($"{i}").Transform)];
            for (int step = 0; step < 100; step++)
            {
                Transform t = all[random.Next(all.Length)];
                Transform? other = random.Next(4) == 0 ? null : all[random.Next(all.Length)];
                Vector3 place = Vector(random, 10);
                Quaternion turn = Rotations.FromEuler(Vector(random, 720));
                Matrix4x4 before = Model(t);
                bool isFlat = HasZero(t.Parent?.WorldScale ?? Vector3.One);
                switch (random.Next(9))
                {
                    case 0:
                        t.LocalPosition = place;
                        Assert.Equal(place, t.LocalPosition);
                        break;
                    case 1:
                        t.LocalRotation = turn;
                        Assert.Equal(turn, t.LocalRotation);
                        break;
                    case 2:
                        // The sizes are mostly uniform: anything else gives a skew below a rotated parent, which no local pose can undo.
                        float size = random.Next(12) == 0 ? 0 : 0.5f + random.NextSingle();
                        t.LocalScale = new Vector3(Sign(random), Sign(random), Sign(random)) * size * new Vector3(1, random.Next(12) == 0 ? 0 : 1, 1);
                        break;
                    case 3:
                        t.Position = place;
                        if (!isFlat)
                            Near(place, t.Position, seed);
                        break;
                    case 4:
                        t.Rotation = turn;
                        Near(turn, t.Rotation, seed);
                        break;
                    case 5 when Vector3.Distance(t.Position, place) > 0.1f:
                        t.LookAt(place);
                        Near(Vector3.Normalize(place - t.Position), t.Forward, seed);
                        break;
                    case 6 when other?.IsWithin(t) != true:
                        bool isSkewed = !IsEven(t.Parent) || !IsEven(other) || HasZero(other?.WorldScale ?? Vector3.One);
                        t.SetParent(other, keepWorld: true);
                        if (!isSkewed)
                            Near(before, Model(t), seed);
                        break;
                    case 7 when other?.IsWithin(t) != true:
                        Vector3 local = t.LocalPosition;
                        t.SetParent(other, keepWorld: false);
                        Assert.Equal(local, t.LocalPosition);
                        break;
                    case 8 when CountFlat(t) < 2:
                        // A flat object reaches only some places, and each of them from where it is.
                        Vector3 reached = HasZero(t.WorldScale) ? t.ToWorld(place) : place;
                        Near(reached, t.ToWorld(t.ToLocal(reached)), seed);
                        break;
                }

                foreach (Transform one in all)
                {
                    Near(Model(one), Plain(one.LocalToWorld), seed);
                    if (!IsEven(one.Parent))
                        continue;
                    Vector3 scale = one.WorldScale;
                    Near(Vector3.TransformNormal(Vector3.UnitZ, Model(one)), one.Forward * scale.Z, seed);
                    Near(Vector3.TransformNormal(Vector3.UnitX, Model(one)), one.Right * scale.X, seed);
                }
            }
        }

        static Matrix4x4 Model(Transform t) => Matrix4x4.CreateScale(t.LocalScale) * Matrix4x4.CreateFromQuaternion(t.LocalRotation)
            * Matrix4x4.CreateTranslation(t.LocalPosition) * (t.Parent == null ? Matrix4x4.Identity : Model(t.Parent));
        static Matrix4x4 Plain(Matrix4 m) => m.Columns;
        static Vector3 Vector(Random random, float size) =>
            (new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) - new Vector3(0.5f)) * size;
        static float Sign(Random random) => random.Next(3) == 0 ? -1 : 1;
        static bool IsEven(Transform? t) =>
            t == null || Vector3.Distance(Vector3.Abs(t.LocalScale), new(MathF.Abs(t.LocalScale.X))) < 0.0001f && IsEven(t.Parent);
        static int CountFlat(Transform? t) => t == null ? 0 : CountFlat(t.Parent) + (HasZero(t.LocalScale) ? 1 : 0);
        static bool HasZero(Vector3 v) => v.X * v.Y * v.Z == 0;
    }

    private static void Near(Vector3 expected, Vector3 actual, int seed) =>
        Assert.True(Vector3.Distance(expected, actual) <= 0.001f * (1 + expected.Length()), $"Seed {seed}: {actual} instead of {expected}");

    private static void Near(Quaternion expected, Quaternion actual, int seed) =>
        Assert.True(MathF.Abs(Quaternion.Dot(expected, actual)) > 0.9999f, $"Seed {seed}: {actual} instead of {expected}");

    private static void Near(Matrix4x4 expected, Matrix4x4 actual, int seed)
    {
        Near(expected.X.AsVector3(), actual.X.AsVector3(), seed);
        Near(expected.Y.AsVector3(), actual.Y.AsVector3(), seed);
        Near(expected.Z.AsVector3(), actual.Z.AsVector3(), seed);
        Near(expected.Translation, actual.Translation, seed);
    }
}
