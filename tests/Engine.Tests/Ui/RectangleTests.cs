using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class RectangleTests
{
    [Fact]
    public void Sizes_are_right_when_objects_are_created()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 540, Height = 960 });
        var root = new SceneObject("root") { Active = false };
        root.Add<SizeReader>();
        var canvas = root.Add<Canvas>();
        root.Add<CanvasFitter>().Reference = new(1080, 1920);
        var reader = new SceneObject("child", root.Transform).Add<SizeReader>();
        Stretch(reader.SceneObject.Add<UiRectangle>());
        root.Active = true;

        Assert.Equal((1080f, 1920f), (reader.Seen.Width, reader.Seen.Height));
        Assert.Equal(reader.Seen, root.Get<SizeReader>()!.Seen);
        Assert.Equal((0.5f, 0.5f), (canvas.Scale, root.Transform.LocalScale.X));
        var rectangle = reader.SceneObject.Get<UiRectangle>()!;
        Assert.True(rectangle.ScreenToLocal(new(270, 480), null, out Vector2 local));
        Assert.Equal(Vector2.Zero, local);

        var corners = new Vector3[4];
        rectangle.GetCorners(corners);
        Assert.Equal([new(0, 0, 0), new(0, 960, 0), new(540, 960, 0), new(540, 0, 0)], corners);
        host.Resize(1080, 960);
        Assert.Equal(2160 / 2, rectangle.Rect.Width);
        rectangle.GetCorners(corners);
        Assert.Equal(new Vector3(1080, 960, 0), corners[2]);
    }

    [Fact]
    public void One_frame_with_values_that_are_not_finite_leaves_the_layout_intact()
    {
        using var ui = new UiScene();
        var panel = ui.Add<ScrollView>(0, 0, 200, 100);
        var row = ui.Add<RowLayout>(0, 0, 200, 200, panel);
        var item = ui.Add<TextureImage>(0, 0, 50, 50, row);
        panel.Content = row.SceneObject.Get<UiRectangle>();
        ui.Host.Step();
        (Vector3 Place, Rect Rect) before = (item.Transform.Position, item.Rectangle.Rect);
        panel.Position = new(0, float.NaN);
        panel.Content!.SizeDifference = new(float.PositiveInfinity, 1);
        item.Rectangle.AnchoredPosition3 = new(float.NaN);
        item.Rectangle.EdgeMax = new(1, float.NaN);
        row.Spacing = float.NaN;
        row.Padding = new(float.NaN);
        item.FadeAlpha(0.5f, float.PositiveInfinity);
        ui.Host.Step();
        row.Spacing = 0;
        row.Padding = default;
        ui.Host.Step(frames: 10);
        Assert.Equal((before, 0.5f), ((item.Transform.Position, item.Rectangle.Rect), item.DrawnAlpha));
    }

    [Fact]
    public void The_pointer_finds_its_place_on_turned_mirrored_and_flat_rectangles()
    {
        foreach (int seed in Seeds.Many(25))
        {
            var random = new Random(seed);
            using var ui = new UiScene();
            Component above = ui.Canvas;
            for (int depth = 0; depth < 4; depth++)
            {
                var image = ui.Add<TextureImage>(random.Next(200), random.Next(200), random.Next(50, 200), random.Next(50, 200), above);
                image.Rectangle.Pivot = new(random.NextSingle(), random.NextSingle());
                image.Transform.LocalAngles = new(random.Next(60), random.Next(60), random.Next(360));
                image.Transform.LocalScale = new(random.Next(3) == 0 ? -1 : 1.5f, random.Next(3) == 0 ? -0.7f : 1, random.Next(3) - 1);
                Rect rect = image.Rectangle.Rect;
                for (int i = 0; i < 10; i++)
                {
                    Vector2 local = new(rect.X + rect.Width * (random.NextSingle() * 2 - 0.5f), rect.Y + rect.Height * (random.NextSingle() * 2 - 0.5f));
                    Vector3 world = image.Transform.ToWorld(new(local, 0));
                    Matrix4 place = image.Transform.LocalToWorld;
                    // Seen from its edge, a rectangle has no places to tell apart.
                    if (MathF.Abs(place[0, 0] * place[1, 1] - place[0, 1] * place[1, 0]) < 0.1f)
                        continue;
                    Assert.True(image.Rectangle.ScreenToLocal(new(world.X, world.Y), null, out Vector2 found), $"Seed {seed}");
                    Assert.True(Vector2.Distance(local, found) < 0.5f, $"Seed {seed}: {found} instead of {local}");
                    var hits = new List<SceneObject>();
                    Pointer.CastAll(new PointerEvent { Position = new(world.X, world.Y) }, hits);
                    Assert.Equal(rect.Contains(local), hits.Contains(image.SceneObject));
                }

                above = image;
            }
        }
    }

    [Fact]
    public void A_rectangle_follows_its_anchors_when_the_parent_changes()
    {
        using var host = new HeadlessHost();
        var parent = new SceneObject("parent").Add<UiRectangle>();
        parent.SizeDifference = new(200, 100);
        var child = new SceneObject("child", parent.Transform).Add<UiRectangle>();
        child.AnchorMin = child.AnchorMax = new(1, 0);
        child.Pivot = new(0, 1);
        child.SizeDifference = new(30, 20);
        child.AnchoredPosition3 = new(-5, 7, 3);
        Assert.Equal(new Vector3(95, -43, 3), child.Transform.LocalPosition);
        Assert.Equal((new Vector2(-5, -13), new Vector2(25, 7)), (child.EdgeMin, child.EdgeMax));

        child.Transform.Changed = false;
        parent.SizeDifference = new(300, 100);
        Assert.True(child.Transform.Changed);
        Assert.Equal(new Vector3(145, -43, 3), child.Transform.LocalPosition);
        child.Transform.LocalPosition = Vector3.Zero;
        Assert.Equal(new Vector2(-150, 50), child.AnchoredPosition);

        child.EdgeMin = new(-10, -10);
        Assert.Equal(new Vector2(-140, 60), child.EdgeMin + new Vector2(-130, 70));
        child.AnchorMin = Vector2.Zero;
        child.EdgeMin = child.EdgeMax = Vector2.Zero;
        Assert.Equal(new Rect(0, 0, 300, 0), child.Rect);

        var copy = EngineObject.Clone(child, parent.Transform);
        Assert.Equal((child.Rect, child.Transform.LocalPosition), (copy.Rect, copy.Transform.LocalPosition));
        copy.Transform.SetParent(null, keepWorld: false);
        Assert.Equal(0, copy.Rect.Width);
    }

    [Fact]
    public void A_canvas_whose_camera_is_its_descendant_becomes_an_overlay()
    {
        using var host = new HeadlessHost();
        var canvas = new SceneObject("canvas").Add<Canvas>();
        var camera = new SceneObject("camera").Add<Engine.Rendering.Camera>();
        canvas.Camera = camera;
        Assert.False(canvas.IsOverlay);
        camera.Transform.SetParent(canvas.Transform, keepWorld: false);
        host.Step();
        Assert.True(canvas.IsOverlay);
        Assert.Empty(host.Entries);
        canvas.Camera = camera;
        Assert.Contains("\"canvas\" is its own descendant", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void A_canvas_with_a_camera_fills_its_view()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 400, Height = 200 });
        var camera = new SceneObject("camera").Add<Engine.Rendering.Camera>();
        camera.Transform.Position = new(0, 10, 0);
        camera.Transform.Angles = new(0, 90, 0);
        camera.FieldOfView = 90;
        var canvas = new SceneObject("canvas").Add<Canvas>();
        canvas.Camera = camera;
        canvas.Distance = 10;
        var corners = new Vector3[4];
        canvas.SceneObject.Get<UiRectangle>()!.GetCorners(corners);
        AssertNear(new(10, 0, 20), corners[0]);
        AssertNear(new(10, 20, -20), corners[2]);
        Assert.False(canvas.IsOverlay);
        Assert.Equal(new Rect(-200, -100, 400, 200), canvas.SceneObject.Get<UiRectangle>()!.Rect);

        // Rendering to a small temporary target doesn't resize the canvas.
        Vector3 size = canvas.Transform.WorldScale;
        camera.Target = new TargetTexture(40, 20);
        Assert.Equal(size, new SceneObject("new", canvas.Transform).Transform.WorldScale);
        camera.Render();
        camera.Target = null;
        host.Step();
        Assert.Equal(size, canvas.Transform.WorldScale);
    }

    private static void AssertNear(Vector3 expected, Vector3 actual) => Assert.True(Vector3.Distance(expected, actual) < 0.001f, $"{actual}");

    private static void Stretch(UiRectangle rectangle)
    {
        rectangle.AnchorMin = Vector2.Zero;
        rectangle.AnchorMax = Vector2.One;
        rectangle.SizeDifference = Vector2.Zero;
    }

    private sealed class SizeReader : StageBehaviour
    {
        [NotStored] public Rect Seen;

        protected override void OnCreated() => Seen = SceneObject.Get<UiRectangle>()!.Rect;
    }
}
