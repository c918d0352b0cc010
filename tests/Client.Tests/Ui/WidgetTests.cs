using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Physics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;

namespace Client.Tests.Ui;

public sealed class WidgetTests
{
    private readonly List<string> calls = [];

    [Fact]
    public void A_scrolling_text_exits_left_and_loops_from_the_right()
    {
        using var host = new HeadlessHost();
        var view = new SceneObject("view").Add<ClipRectangle>();
        view.SceneObject.Get<UiRectangle>()!.SizeDifference = new(300, 50);
        view.Padding = new(10, 0, 20, 0);
        var text = new SceneObject("text", view.Transform).Add<ScrollText>();
        text.SceneObject.Add<UiRectangle>().SizeDifference = new(100, 40);
        text.BeginMove(initialRight: false, 0, 0, loop: false, () =>
        {
            calls.Add("left");
            text.BeginMove(initialRight: true, 0.5f, 100, loop: true, () => calls.Add("never"), "second");
        }, "first");
        Assert.Equal((10, 280, "first"), (text.position.X, text.rightX, text.key));
        host.Step(1, 2);
        Assert.Equal((-90, -40), (text.leftX, text.position.X));
        host.Step(1.5f);
        Assert.Equal((280, "left"), (text.position.X, calls.Single()));
        // A move begun during the previous one's delay waits for its own delay.
        text.BeginMove(initialRight: true, 5, 100, loop: true, null, "third");
        host.Step(0.5f, 3);
        Assert.Equal(280, text.position.X);
        host.Step(5, 2);
        host.Step(1);
        Assert.NotEqual(280, text.position.X);
        text.BeginMove(initialRight: true, 0, 100, loop: true, null, "fourth");
        host.Step(0.01f, 2);
        host.Step(3.8f);
        Assert.Equal(280, text.position.X);
        view.SceneObject.Get<UiRectangle>()!.SizeDifference = new(500, 50);
        host.Step(3.8f);
        Assert.Equal(480, text.position.X);
        text.rectTrans!.SizeDifference = new(200, 40);
        host.Step(6);
        Assert.Equal(-120, text.position.X);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_scrolling_text_that_was_hidden_before_it_moved_still_scrolls_out(float delay)
    {
        using var host = new HeadlessHost();
        var view = new SceneObject("view", new SceneObject("canvas").Add<Canvas>().Transform).Add<UiRectangle>();
        view.SizeDifference = new(100, 20);
        var notice = new SceneObject("notice", view.Transform).Add<ScrollText>();
        notice.SceneObject.Add<UiRectangle>().SizeDifference = new(50, 20);
        host.Step();
        notice.BeginMove(initialRight: false, delay, speed: 100, loop: false, () => calls.Add("gone"), key: "notice");
        view.SceneObject.Active = false;
        host.Step(0.1f);
        view.SceneObject.Active = true;
        host.Step(0.1f, 50);
        Assert.Equal(["gone"], calls);
    }

    [Fact]
    public void A_text_that_scrolls_or_types_completes_once_however_often_it_is_hidden()
    {
        foreach (int seed in Seeds.Many(50))
        {
            var random = new Random(seed);
            using var host = new HeadlessHost();
            Transform canvas = new SceneObject("canvas").Add<Canvas>().Transform;
            canvas.SceneObject.Get<UiRectangle>()!.SizeDifference = new(100, 20);
            var notice = new SceneObject("notice", canvas).Add<ScrollText>();
            notice.SceneObject.Add<UiRectangle>().SizeDifference = new(50, 20);
            var story = new SceneObject("story", canvas).Add<TypeWriterText>();
            int[] runs = [0, 0], completed = [0, 0];
            bool isQuiet = false;
            for (int i = 0; i < 60; i++)
            {
                if (random.Next(4) == 0)
                    Scroll();
                if (random.Next(4) == 0)
                    Type();
                if (random.Next(3) == 0)
                    canvas.SceneObject.Active = !canvas.SceneObject.Active;
                host.Step(random.Next(5) == 0 ? 0.8f : 0.05f);
            }

            isQuiet = canvas.SceneObject.Active = true;
            host.Step(0.1f, 40);
            Assert.True(runs.SequenceEqual(completed), $"Seed {seed}: {string.Join(' ', completed)} of {string.Join(' ', runs)}.");

            void Scroll()
            {
                int run = ++runs[0];
                notice.BeginMove(initialRight: false, random.Next(2) * 0.3f, speed: 200, loop: false, () => Complete(0, run, Scroll), key: "");
            }

            void Type()
            {
                int run = ++runs[1];
                story.onComplete = () => Complete(1, run, Type);
                story.Text = $"text {run}";
            }

            void Complete(int widget, int run, Action next)
            {
                Assert.True(run == runs[widget] && completed[widget] < run, $"Seed {seed}: run {run} of {runs[widget]} completed again or too late.");
                completed[widget] = run;
                if (!isQuiet && random.Next(4) == 0)
                    next();
            }
        }
    }

    [Fact]
    public void Lines_stay_where_they_were_first_placed()
    {
        using var host = new HeadlessHost();
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var group = new SceneObject("group", canvas.Transform).Add<ScrollTextLayoutGroup>();
        group.m_Spacing = 40;
        UiRectangle[] lines = [Line(), Line(), Line()];
        host.Step();
        EngineObject.DestroyNow(lines[1].SceneObject);
        UiRectangle added = Line();
        host.Step();
        Assert.Equal([0, 80, 120], new[] { lines[0], lines[2], added }.Select(line => line.AnchoredPosition.Y));

        UiRectangle Line() => new SceneObject("line", group.Transform).Add<UiRectangle>();
    }

    [Theory]
    [InlineData(true, "cover,top")]
    [InlineData(false, "cover,top,bottom")]
    public void Clicks_pass_through_a_cover(bool one, string clicked)
    {
        using var host = new HeadlessHost();
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        foreach (string name in (string[])["bottom", "top"])
            Cover(name, canvas).Add<Button>().Clicked.Add(() => calls.Add(name));
        // Two stacked covers must not forward the click to each other forever.
        foreach (string name in (string[])["second cover", "cover"])
            Cover(name, canvas).Add<EmptyPassEvent>().m_passOne = one;
        host.Step();
        host.MoveMouse(new(540, 960));
        host.PressMouse();
        host.Step();
        host.ReleaseMouse();
        host.Step();
        Assert.Equal(clicked.Split(',')[1..], calls);

        static SceneObject Cover(string name, SceneObject canvas)
        {
            var obj = new SceneObject(name, canvas.Transform);
            obj.Add<EmptyRaycast>();
            return obj;
        }
    }

    [Fact]
    public void Buttons_shrink_while_they_are_pressed()
    {
        using var host = new HeadlessHost();
        Transform plain = new SceneObject("plain").Transform, swinging = new SceneObject("swinging").Transform;
        var scale = plain.SceneObject.Add<UIButtonScale>();
        var scaleEx = swinging.SceneObject.Add<UIButtonScaleEx>();
        scaleEx.Enabled = false;
        scaleEx.Enabled = true;
        scaleEx.tweenTarget = swinging;
        plain.LocalScale = new(0.5f);
        TweenScale.Begin(plain.SceneObject, 0.1f, Vector3.One);
        host.Step();
        scale.PointerPressed(new PointerEvent());
        host.Step(0.06f);
        scale.PointerReleased(new PointerEvent());
        host.Step(0.06f, 3);
        // As in a pause menu.
        Time.Scale = 0;
        scale.PointerPressed(new PointerEvent());
        scaleEx.PointerPressed(new PointerEvent());
        host.Step(0.06f, 3);
        Assert.Equal((new Vector3(0.9f), new Vector3(0.9f)), (plain.LocalScale, swinging.LocalScale));
        scale.PointerReleased(new PointerEvent());
        scaleEx.PointerReleased(new PointerEvent());
        host.Step(0.02f);
        Assert.True(swinging.LocalScale.X > 1.1f);
        host.Step(0.1f, 6);
        Assert.Equal((Vector3.One, Vector3.One), (plain.LocalScale, swinging.LocalScale));

        scale.PointerPressed(new PointerEvent());
        host.Step(0.2f);
        plain.SceneObject.Active = false;
        host.Step(0.2f);
        Assert.Equal(Vector3.One, plain.LocalScale);
    }

    [Fact]
    public void Toggle_followers_mirror_the_toggle_and_unsubscribe_when_destroyed()
    {
        using var host = new HeadlessHost();
        var toggle = new SceneObject("toggle").Add<Toggle>();
        SpriteSheet icons = Sheets.Make("icons", 8, "off", "on");
        SceneObject image = Holder("image"), hidden = Holder("hidden"), text = Holder("text"), switcher = Holder("switcher"), on = new("on"), off = new("off");
        var sprite = image.Add<SpriteImage>();
        sprite.Sprite = icons.Find("off");
        var change = image.Add<ToggleChangeImage>();
        (change.m_toggle, change.m_Setsprite) = (toggle, icons.Find("on"));
        var hide = hidden.Add<ToggleChangeImage>();
        (hide.m_toggle, hide.OnlySetActive) = (toggle, true);
        var label = text.Add<Label>();
        var color = text.Add<ToggleFontColor>();
        (color.m_toggle, color.m_SetColor) = (toggle, new Color(1, 0, 0));
        var active = switcher.Add<ToggleSceneObjActive>();
        active.m_toggle = toggle;
        active.toggle_sel_obj = on;
        active.toggle_unsel_obj = off;
        foreach (SceneObject holder in (SceneObject[])[image, hidden, text, switcher])
            holder.Active = true;
        host.Step();
        Assert.Equal(("off", false, Color.White, false, true), (sprite.Sprite!.Name, hidden.Active, label.Color, on.Active, off.Active));
        toggle.IsOn = true;
        Assert.Equal(("on", true, new Color(1, 0, 0), true, false), (sprite.Sprite.Name, hidden.Active, label.Color, on.Active, off.Active));

        // Copies made while the toggle is on know the usual look too.
        SceneObject imageCopy = EngineObject.Clone(image), textCopy = EngineObject.Clone(text);
        host.Step();
        toggle.IsOn = false;
        Assert.Equal(("off", Color.White), (imageCopy.Get<SpriteImage>()!.Sprite!.Name, textCopy.Get<Label>()!.Color));

        foreach (SceneObject holder in (SceneObject[])[image, hidden, text, switcher, imageCopy, textCopy])
            EngineObject.DestroyNow(holder);
        toggle.IsOn = true;
        Assert.Empty(host.Entries);

        static SceneObject Holder(string name) => new(name) { Active = false };
    }

    [Fact]
    public void Tagged_objects_that_block_the_camera_fade()
    {
        using var host = new HeadlessHost();
        Transform camera = new SceneObject("camera").Transform;
        var collider = camera.SceneObject.Add<CameraCollider>();
        collider.m_Parent = camera;
        collider.m_Collider = camera.SceneObject.Add<Shape3D>();
        collider.m_ReplaceShader = Shader.Find("Scene/GradualTransparent");
        camera.Forward = -Vector3.UnitY;
        camera.Position = new(0, 10, 5);
        Material[] materials = [new Material(Shader.Find("Stage/Lit")!), new Material(Shader.Find("Stage/Effect")!)];
        SceneObject house = Make("SceneAlpha"), tree = Make("");
        host.Step(frames: 3);
        Assert.Equal((9, 9, 4.5f), (Round(collider.GetDistance()), Round(collider.m_Collider.Size.Z), Round(collider.m_Collider.Center.Z)));
        Assert.Equal("Scene/GradualTransparent Scene/GradualTransparent", Shaders(house));
        Assert.Equal("Stage/Lit Stage/Effect", Shaders(tree));
        Assert.Equal(0.1f, house.Get<DrawnMesh>()!.OwnMaterials[0].GetFloat("_MinTransparent"));

        collider.AlphaSceneObject(house, alpha: true);
        house.Transform.Position = new(50, 0, 0);
        host.Step(frames: 2);
        Assert.Equal("Stage/Lit Stage/Effect", Shaders(house));
        EngineObject.DestroyNow(tree);
        host.Step();
        Assert.Empty(host.Entries);

        collider.AlphaSceneObject(house, alpha: true);
        collider.Enabled = false;
        collider.Enabled = true;
        Assert.Equal("Scene/GradualTransparent Scene/GradualTransparent", Shaders(house));
        // Another camera takes over.
        var next = new SceneObject("next").Add<CameraCollider>();
        next.m_ReplaceShader = collider.m_ReplaceShader;
        next.AlphaSceneObject(house, alpha: true);
        camera.SceneObject.Active = false;
        next.AlphaSceneObject(house, alpha: false);
        Assert.Equal("Stage/Lit Stage/Effect", Shaders(house));
        camera.SceneObject.Active = true;

        collider.TargetPosition = new(0, 10, 8);
        Assert.Equal(2, collider.GetDistance());
        collider.Enabled = false;
        Assert.Equal(9, Round(collider.GetDistance()));

        SceneObject Make(string tag)
        {
            var obj = new SceneObject("obstacle") { Tag = tag };
            obj.Transform.Position = new(0, 5, 5);
            obj.Add<Shape3D>().Size = Vector3.One;
            obj.Add<DrawnMesh>().SharedMaterials = materials;
            return obj;
        }

        static float Round(float value) => MathF.Round(value, 3);

        static string Shaders(SceneObject obj) => string.Join(' ', obj.Get<DrawnMesh>()!.OwnMaterials.Select(material => material.Shader.Name));
    }

    [Fact]
    public void A_message_board_forgets_destroyed_messages()
    {
        using var host = new HeadlessHost();
        var board = new SceneObject("board", new SceneObject("canvas").Add<Canvas>().Transform).Add<ScrollTextLayoutGroup>();
        Assert.True(IsForgotten(host, () => new SceneObject("message", board.Transform).Add<Label>().SceneObject));
    }

    [Fact]
    public void A_camera_forgets_destroyed_houses()
    {
        using var host = new HeadlessHost();
        var camera = new SceneObject("camera").Add<CameraCollider>();
        Assert.True(IsForgotten(host, () =>
        {
            var house = new SceneObject("house") { Tag = "SceneAlpha" };
            house.Add<DrawnMesh>();
            camera.AlphaSceneObject(house, alpha: true);
            camera.AlphaSceneObject(house, alpha: false);
            return house;
        }));
    }

    /// <summary>Whether the first of several objects that were used and destroyed can be collected.</summary>
    private static bool IsForgotten(HeadlessHost host, Func<SceneObject> use)
    {
        WeakReference first = UseOne();
        for (int i = 0; i < 10; i++)
            UseOne();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        return !first.IsAlive;

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference UseOne()
        {
            SceneObject used = use();
            host.Step();
            EngineObject.DestroyNow(used);
            host.Step();
            return new WeakReference(used);
        }
    }
}
