using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class CanvasTests
{
    [Fact]
    public void Many_labels_and_images_batch_into_few_draw_calls_and_idle_frames_do_not_allocate()
    {
        using var ui = new UiScene(1000, 1000, drawing: true);
        Texture[] textures = [new(4, 4), new(4, 4), new(4, 4)];
        var texts = new List<CountedLabel>();
        for (int i = 0; i < 500; i++)
        {
            int x = i % 20 * 50, y = i / 20 * 40;
            ui.Add<TextureImage>(x, y, 48, 38).Texture = textures[i % 3];
            texts.Add(ui.Add<CountedLabel>(x + 4, y + 4, 40, 30));
            texts[i].Text = $"第{i}个 no {i}";
        }

        ui.Host.Step(frames: 3);
        Assert.InRange(ui.Host.DrawCalls, 1, 20);
        Assert.All(texts, text => Assert.Equal(1, text.Builds));

        Assert.Equal(0, Allocations.Of(() => ui.Host.Step(), times: 10, warmUp: 0));

        texts[250].Text = "changed 变了";
        ui.Host.Step();
        Assert.Equal(501, texts.Sum(text => text.Builds));
        Assert.InRange(ui.Host.DrawCalls, 1, 20);
    }

    [Fact]
    public void Camera_canvases_sort_among_renderers_by_their_order()
    {
        using var ui = new UiScene(90, 30, drawing: true);
        var camera = new SceneObject("camera") { Tag = "MainCamera" }.Add<Camera>();
        Canvas red = Panel(0, 300, new(1, 0, 0));
        Canvas blue = Panel(40, 310, new(0, 0, 1));
        var texture = new Texture(4, 4);
        texture.Write([.. Enumerable.Repeat(new Color32(0, 255, 0), 16)]);
        var green = new SceneObject("green", red.Transform).Add<DrawnSprite>();
        green.Sprite = new Sprite(texture, new(0, 0, 4, 4), new(0.5f), 4);
        green.Order = 301;
        green.Transform.LocalScale = new(40, 30, 1);

        ui.Host.Step();
        Texture drawn = ui.Host.Picture();
        Assert.Equal([new(1, 0, 0), new(0, 1, 0), new(0, 0, 1)], new[] { 10, 30, 60 }.Select(x => drawn.Sample(x / 90f, 0.5f)));

        Canvas Panel(float x, int order, Color color)
        {
            var canvas = new SceneObject("panel").Add<Canvas>();
            canvas.Camera = camera;
            canvas.Order = order;
            ui.Add<TextureImage>(x, 0, 50, 30, canvas).Color = color;
            return canvas;
        }
    }

    [Fact]
    public void Batching_preserves_the_draw_order_of_overlapping_graphics()
    {
        using var ui = new UiScene(60, 20, drawing: true);
        Texture a = Plain(new(255, 0, 0)), b = Plain(new(0, 255, 0));
        ui.Add<TextureImage>(0, 0, 20, 20).Texture = a;
        ui.Add<TextureImage>(10, 0, 20, 20).Texture = b;
        ui.Add<TextureImage>(40, 0, 20, 20).Texture = a;
        ui.Add<TextureImage>(25, 0, 10, 20).Texture = a;
        ui.Host.Step();
        Texture drawn = ui.Host.Picture();
        Color red = new(1, 0, 0), green = new(0, 1, 0);
        Assert.Equal([red, green, red, red], new[] { 5, 15, 30, 50 }.Select(x => drawn.Sample(x / 60f, 0.5f)));
        Assert.Equal(3, ui.Host.DrawCalls);

        static Texture Plain(Color32 color)
        {
            var texture = new Texture(2, 2);
            texture.Write([color, color, color, color]);
            return texture;
        }
    }

    [Fact]
    public void Clipping_group_alpha_and_fades_apply_to_a_graphic()
    {
        using var ui = new UiScene(40, 20, drawing: true);
        var clip = ui.Add<ClipRectangle>(0, 0, 20, 20);
        clip.Padding = new(5, 0, 0, 0);
        var group = clip.SceneObject.Add<GroupAlpha>();
        group.Alpha = 0.5f;
        var image = ui.Add<TextureImage>(0, 0, 40, 20, clip);
        image.FadeAlpha(0, 0.5f);
        ui.Host.Step(0.25f);
        Assert.Equal(0.5f, image.DrawnAlpha, 0.001f);
        Assert.Equal([0, 0.25f, 0], Shades());
        group.Alpha = 1;
        image.FadeAlpha(1, 0);
        image.Color = new(1, 1, 1, 0.8f);
        ui.Host.Step();
        Assert.Equal([0, 0.8f, 0], Shades());
        image.Texture = new Texture(2, 2);
        EngineObject.DestroyNow(image.Texture);
        ui.Host.Step();
        Assert.Equal([0, 0, 0], Shades());
        image.Texture = null;
        image.Enabled = false;
        ui.Host.Step();
        Assert.Equal([0, 0, 0], Shades());
        image.Enabled = true;
        ui.Host.Step();
        Assert.Equal([0, 0.8f, 0], Shades());

        float[] Shades() => [.. new[] { 2, 10, 30 }.Select(x => MathF.Round(ui.Host.Picture().Sample(x / 40f, 0.5f).R, 2))];
    }

    [Fact]
    public void Changes_to_existing_objects_show_in_the_next_frame()
    {
        using var ui = new UiScene(40, 20, drawing: true);
        var camera = new SceneObject("camera").Add<Camera>();
        ui.Canvas.Camera = camera;
        var area = ui.Add<UiRectangle>(0, 0, 40, 20);
        Assert.Equal(Color.Black, Shown());
        var image = area.SceneObject.Add<TextureImage>();
        image.Material = new Material(image.Material);
        Assert.Equal(Color.White, Shown());
        image.Material.MainTexture = new Texture(1, 1);
        image.Material.MainTexture.Write([new(255, 0, 0)]);
        Assert.Equal(new Color(1, 0, 0), Shown());
        area.SceneObject.Layer = Layers.Number("UIHide");
        Assert.Equal(Color.Black, Shown());
        camera.Shows = LayerSet.All;
        Assert.Equal(new Color(1, 0, 0), Shown());

        Color Shown()
        {
            ui.Host.Step();
            return ui.Host.Picture().Sample(0.5f, 0.5f);
        }
    }

    [Fact]
    public void A_disabled_canvas_hides_its_graphics()
    {
        using var ui = new UiScene(40, 20, drawing: true);
        var inner = ui.Add<Canvas>(0, 0, 40, 20);
        ui.Add<TextureImage>(0, 0, 40, 20, inner).Color = new(1, 1, 1, 0.6f);
        Assert.Equal(0.6f, Shade());
        inner.Enabled = false;
        Assert.Equal(0, Shade());
        _ = new SceneObject("another");
        Assert.Equal(0, Shade());
        inner.Enabled = true;
        Assert.Equal(0.6f, Shade());
        ui.Canvas.Enabled = false;
        Assert.Equal(0, Shade());

        float Shade()
        {
            ui.Host.Step();
            return ui.Host.Picture().Sample(0.5f, 0.5f).R;
        }
    }

    [Fact]
    public void Nested_canvases_of_equal_order_follow_the_hierarchy()
    {
        using var ui = new UiScene(40, 20, drawing: true);
        SceneObject[] panels = [.. new Color[] { new(1, 0, 0), new(0, 1, 0) }.Select(color =>
        {
            var image = ui.Add<TextureImage>(0, 0, 40, 20);
            image.Color = color;
            return image.SceneObject;
        })];
        panels[1].Add<Canvas>();
        panels[0].Add<Canvas>();
        Assert.Equal((new Color(0, 1, 0), panels[1]), Topmost());
        panels[0].Transform.ChildIndex = 1;
        Assert.Equal((new Color(1, 0, 0), panels[0]), Topmost());
        EngineObject.Destroy(panels[0]);
        Assert.Equal((new Color(0, 1, 0), panels[1]), Topmost());

        (Color, SceneObject) Topmost()
        {
            ui.Host.Step();
            var hits = new List<SceneObject>();
            Pointer.CastAll(new PointerEvent { Position = new(20, 10) }, hits);
            return (ui.Host.Picture().Sample(0.5f, 0.5f), hits[0]);
        }
    }

    [Fact]
    public void Text_snaps_to_whole_pixels_at_any_window_size()
    {
        using var ui = new UiScene(100, 100, drawing: true);
        Label label = new SceneObject("label", ui.Canvas.Transform).Add<Label>();
        (label.Text, label.FontSize) = ("口口口", 20);
        ui.Host.Step();
        Color32[] whole = ui.Host.Picture().Read();
        ui.Host.Resize(101, 101);
        ui.Host.Step();
        Assert.Equal(whole.Distinct().Count(), ui.Host.Picture().Read().Distinct().Count());
    }

    [Fact]
    public void A_label_back_from_a_hidden_canvas_is_drawn_at_the_scale_that_its_canvas_has_now()
    {
        using var ui = new UiScene(100, 100);
        ui.Canvas.SceneObject.Add<CanvasFitter>().Reference = new(100, 100);
        Canvas hidden = new SceneObject("hidden").Add<Canvas>();
        hidden.Enabled = false;
        Label label = ui.Add<Label>(0, 0, 50, 50);
        label.Text = "a";
        ui.Host.Step();
        label.Transform.SetParent(hidden.Transform, keepWorld: false);
        ui.Host.Resize(200, 200);
        ui.Host.Step();
        label.Transform.SetParent(ui.Canvas.Transform, keepWorld: false);
        ui.Host.Step();
        Assert.Equal(2, label.Drawn.Scale);
    }

    [Fact]
    public void After_random_changes_a_canvas_renders_like_a_fresh_clone()
    {
        for (int seed = 0; seed < 12; seed++)
        {
            using var ui = new UiScene(120, 100, drawing: true);
            if (seed % 2 == 0)
                ui.Canvas.SceneObject.Add<CanvasFitter>().Reference = new(100, 100);
            var random = new Random(seed);
            List<SceneObject> all = [];
            for (int i = 0; i < 120; i++)
            {
                all.RemoveAll(o => o == null);
                Change(ui, random, all);
                if (i % 3 == 0)
                    ui.Host.Step();
            }

            ui.Host.Step();
            Color32[] changed = ui.Host.Picture().Read();
            EngineObject.Clone(ui.Canvas);
            ui.Canvas.SceneObject.Active = false;
            ui.Host.Step();
            Assert.True(changed.SequenceEqual(ui.Host.Picture().Read()), $"seed {seed}");
        }
    }

    private static void Change(UiScene ui, Random random, List<SceneObject> all)
    {
        SceneObject? o = all.Count < 5 ? null : all[random.Next(all.Count)];
        UiRectangle? rectangle = o?.Get<UiRectangle>();
        switch (o == null ? 0 : random.Next(17))
        {
            case 0 or 1 or 2:
                UiGraphic made = random.Next(2) == 0
                    ? ui.Add<TextureImage>(Any(60), Any(60), Any(80), Any(80), rectangle)
                    : ui.Add<Label>(Any(60), Any(60), Any(80), Any(80), rectangle);
                made.Color = new(random.NextSingle(), random.NextSingle(), random.NextSingle(), 0.5f + random.NextSingle());
                all.Add(made.SceneObject);
                break;
            case 3: o!.Active = !o.Active; break;
            case 4: o!.Transform.ChildIndex = random.Next(5); break;
            case 5: o!.Layer = random.Next(3); break;
            case 6: (o!.Get<GroupAlpha>() ?? o.Add<GroupAlpha>()).Alpha = random.NextSingle(); break;
            case 7 when o!.Transform.Root == ui.Canvas.Transform: (o.Get<Canvas>() ?? o.Add<Canvas>()).Order = random.Next(3); break;
            case 8: (o!.Get<ClipRectangle>() ?? o.Add<ClipRectangle>()).Enabled = random.Next(2) == 0; break;
            case 9: (o!.Get<ColumnLayout>() ?? o.Add<ColumnLayout>()).Spacing = random.Next(9); break;
            case 10: rectangle!.Pivot = new(random.NextSingle(), random.NextSingle()); break;
            case 11: rectangle!.SizeDifference = new(Any(80), Any(80)); break;
            case 12: ui.Host.Resize(100 + Any(50), 100 + Any(50)); break;
            case 13: EngineObject.Destroy(o); break;
            case 14 when o!.Get<UiGraphic>() is { } graphic: graphic.Enabled = !graphic.Enabled; break;
            case 15 when o!.Get<Label>() is { } label: (label.Text, label.FontSize) = ($"文字 {random.Next(99)} words", 8 + Any(30)); break;
            case 16 when o!.GetBelow<Canvas>(inactive: true) is null:
                o.Transform.SetParent(random.Next(2) == 0 ? null : ui.Canvas.Transform, keepWorld: false);
                break;
        }

        int Any(int limit) => random.Next(limit);
    }

    private sealed class CountedLabel : Label
    {
        public int Builds { get; private set; }

        protected override void BuildMesh(VertexBuffer buffer)
        {
            Builds++;
            base.BuildMesh(buffer);
        }
    }
}
