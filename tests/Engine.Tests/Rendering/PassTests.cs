using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using static Engine.Tests.Graphics.Content;

namespace Engine.Tests.Rendering;

public sealed class PassTests
{
    private static readonly int name = Shader.Property("_Kept");
    private static readonly List<string> calls = [];
    private static Action<PassList, FrameData>? collect;

    public PassTests()
    {
        calls.Clear();
        collect = null;
    }

    [Fact]
    public void Passes_run_by_event_then_in_the_order_of_adding()
    {
        using HeadlessHost host = Start();
        collect = (passes, _) =>
        {
            for (int i = 0; i < 20; i++)
                passes.Add(new TestPass { Label = i.ToString() });
            var early = new TestPass { Label = "early", Event = PassEvent.AfterShadows };
            passes.Add(early);
            passes.Add(new TestPass { Label = "late", Event = PassEvent.AfterTransparents + 1 });
            passes.Add(early);
        };
        host.Step();
        Assert.Equal(["early", "early", .. Enumerable.Range(0, 20).Select(i => i.ToString()), "late"], calls);
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void A_rented_target_keeps_its_content_from_pass_to_pass()
    {
        using HeadlessHost host = Start();
        var info = new TextureInfo { Width = 2, Height = 2 };
        collect = (passes, _) =>
        {
            passes.Add(new TestPass
            {
                OnSetup = (pass, commands, _) =>
                {
                    commands.RentTarget(name, info);
                    pass.SetTarget(Target.Named(name));
                    pass.SetClear(ClearParts.Color, new(1, 0, 0));
                },
            });
            passes.Add(new TestPass
            {
                OnRun = (commands, _) =>
                {
                    commands.RentTarget(name, info);
                    commands.Blit(Target.Named(name), Target.Camera);
                    commands.GiveBackTarget(name);
                },
            });
        };
        host.Step();
        Assert.Equal(Red, host.Picture().Read()[0]);

        // A released target stays bound to its shader property.
        Open(Filling("Reads", "uniform sampler2D _Kept;", "result = texture(_Kept, vec2(0.5));"));
        var target = new TargetTexture(1, 1);
        Drawing.Blit(Texture.White, target, new Material(Shader.Find("Reads")!));
        Assert.Equal(Red, target.Read()[0]);
    }

    [Theory]
    [InlineData("never rented")]
    [InlineData("destroyed")]
    [InlineData("command")]
    public void A_pass_without_its_target_neither_clears_nor_draws_over_the_cameras_picture(string cause)
    {
        using HeadlessHost host = Start();
        Quad(Green);
        Target lost = Target.Named(Shader.Property("_NeverRented"));
        if (cause == "destroyed")
        {
            var texture = new TargetTexture(2, 2);
            lost = texture;
            EngineObject.DestroyNow(texture);
        }

        var white = new Material(Shader.Find("Hidden/Copy")!);
        collect = (passes, _) => passes.Add(new TestPass
        {
            OnSetup = (pass, _, _) =>
            {
                if (cause == "command")
                    return;
                pass.SetTarget(lost);
                pass.SetClear(ClearParts.Color, Color.Black);
            },
            OnRun = (commands, _) =>
            {
                if (cause == "command")
                    commands.SetTarget(lost);
                commands.ClearTarget(ClearParts.Color, Color.Black);
                commands.DrawFullScreen(white);
            },
        });
        host.Step();
        Assert.Equal(Green, host.Picture().Read()[0]);
    }

    [Fact]
    public void A_failing_command_list_does_not_stop_the_camera()
    {
        using HeadlessHost host = Start();
        Quad(Green);
        var commands = new CommandList("wrong");
        commands.DrawFullScreen(new(Shader.Find("Hidden/Copy")!), pass: 99);
        SceneObject.FindFirst<Camera>()!.AddCommands(CameraMoment.AfterSky, commands);
        host.Step();
        Assert.Equal(Green, host.Picture().Read()[0]);
        Assert.Contains("has 2 passes", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void A_camera_rendered_by_a_pass_is_an_error_and_not_a_crash()
    {
        using HeadlessHost host = Start();
        Quad(Green);
        collect = (passes, frame) => passes.Add(new TestPass { OnDraw = (_, _) => frame.Camera.Render() });
        host.Step();
        Assert.Equal(Green, host.Picture().Read()[0]);
        Assert.Contains("a camera is already rendering", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Meshes_in_a_reflected_view_show_their_outside()
    {
        using HeadlessHost host = Start();
        Quad(Green).SharedMaterial = new(Shader.Find("Stage/Lit")!);
        var reflection = new TargetTexture(2, 2, 24);
        collect = (passes, frame) => passes.Add(new TestPass
        {
            OnSetup = (pass, _, _) => pass.SetTarget(reflection),
            OnDraw = (context, _) =>
            {
                CommandList commands = CommandList.Rent("reflect");
                commands.SetCamera(frame.Camera.View * Matrix4.Place(default, Quaternion.Identity, new(1, -1, 1)), frame.Camera.Projection);
                commands.Flush();
                commands.GiveBack();
                context.Draw(frame.Culled, new("UniversalForward", SortOrder.Opaque), new());
            },
        });
        host.Step();
        Assert.NotEqual(default, reflection.Read()[0]);
    }

    [Fact]
    public void Each_pass_starts_on_the_camera_target_and_an_exception_aborts_only_that_pass()
    {
        using HeadlessHost host = Start();
        var aside = new TargetTexture(3, 3, 16);
        DrawnMesh quad = Quad(Green);
        collect = (passes, frame) =>
        {
            passes.Add(new TestPass { Event = PassEvent.BeforeOpaques, OnRun = (commands, _) => commands.SetTarget(aside) });
            passes.Add(new TestPass { Event = PassEvent.BeforeOpaques, OnRun = (_, _) => throw new FormatException("wrong") });
            passes.Add(new TestPass
            {
                Event = PassEvent.AfterOpaques,
                OnSetup = (pass, _, _) => pass.SetTarget(aside),
                OnDraw = (context, _) => context.Draw(frame.Culled, new("UniversalForward", SortOrder.Opaque), new() { QueueMin = 3000, QueueMax = 3000 }),
            });
        };
        host.Step();
        Assert.Equal(Green, host.Picture().Read()[0]);
        Assert.Equal(Green, aside.Read()[4]);
        Assert.Equal("FormatException: wrong", Assert.Single(host.Entries).Text);
        quad.RenderingLayers = 2;
        collect = (passes, frame) => passes.Add(new TestPass
        {
            OnSetup = (pass, _, _) =>
            {
                pass.SetTarget(aside);
                pass.SetClear(ClearParts.Color | ClearParts.Depth, Color.Black);
            },
            OnDraw = (context, _) => context.Draw(frame.Culled, new("UniversalForward", SortOrder.Opaque), new() { RenderingLayers = 1 }),
        });
        host.Step();
        Assert.Equal(Black, aside.Read()[4]);
    }

    [Fact]
    public void An_override_material_draws_only_renderers_whose_own_material_has_the_tag()
    {
        using HeadlessHost host = Start();
        Open(Filling("Over", "", "result = vec4(0, 0, 1, 1);"));
        var over = new Material(Shader.Find("Over")!);
        Quad(Green).SharedMaterial!.SetPass("UniversalForward", on: false);
        string tag = "UniversalForward";
        collect = (passes, frame) => passes.Add(new TestPass
        {
            Event = PassEvent.AfterTransparents,
            OnDraw = (context, _) => context.Draw(frame.Culled, new(tag, SortOrder.Opaque) { Override = over }, new()),
        });
        host.Step();
        Assert.Equal(Black, host.Picture().Read()[0]);
        Quad(Green);
        host.Step();
        Assert.Equal(Blue, host.Picture().Read()[0]);
        tag = "PreZ";
        host.Step();
        Assert.Equal(Green, host.Picture().Read()[0]);
    }

    [Fact]
    public void Depth_is_drawn_copied_and_read()
    {
        using HeadlessHost host = Start();
        var shadow = new TargetTexture(2, 2, 16, PixelFormat.ShadowDepth);
        var copy = new TargetTexture(2, 2, 0, PixelFormat.Depth24);
        var shown = new TargetTexture(2, 2, 0, PixelFormat.R16Float);
        Quad(Green).SharedMaterial = new Material(Shader.Find("Stage/Lit")!);
        collect = (passes, frame) => passes.Add(new TestPass
        {
            OnSetup = (pass, _, _) =>
            {
                pass.SetTarget(shadow);
                pass.SetClear(ClearParts.Depth);
            },
            OnDraw = (context, _) => context.Draw(frame.Culled, new("ShadowCaster", SortOrder.Opaque), new()),
            OnRun = (commands, _) =>
            {
                commands.CopyDepth(shadow, copy);
                commands.CopyDepth(copy, shown);
            },
        });
        host.Step();
        // The camera sees the quad in the middle between its near and far planes.
        Assert.Equal(0.5f, shown.Sample(0, 0).R, 2);
        Assert.Equal(shadow.Sample(0, 0).R, copy.Sample(0, 0).R, 4);
    }

    [Fact]
    public void Commands_copy_their_values_when_recorded_and_execute_later_on_the_screen()
    {
        using HeadlessHost host = Start();
        Open(Filling("Global", "uniform vec4 _Tints[2];", "result = _Tints[1];"));
        Vector4[] tints = [default, new(1, 0, 0, 1)];
        CommandList commands = CommandList.Rent("test");
        commands.SetGlobal(Shader.Property("_Tints"), tints);
        commands.SetViewport(new(0, 0, 1, 2));
        commands.DrawFullScreen(new Material(Shader.Find("Global")!));
        tints[1] = default;
        Assert.Equal(default, host.Picture().Read()[0]);
        commands.Execute();
        Assert.Equal([Red, default], host.Picture().Read()[..2]);
        commands.GiveBack();
        Assert.Same(commands, CommandList.Rent("next"));
    }

    [Fact]
    public void Image_effects_on_a_camera_are_chained()
    {
        using HeadlessHost host = Start();
        Open([.. Filling("Swap", "uniform sampler2D _SourceTex;", "result = texture(_SourceTex, vec2(0.5)).gbra;")]);
        Quad(Green);
        SceneObject camera = SceneObject.FindFirst<Camera>()!.SceneObject;
        camera.Add<SwapEffect>();
        host.Step();
        Assert.Equal(Red, host.Picture().Read()[0]);
        SwapEffect second = camera.Add<SwapEffect>();
        host.Step();
        Assert.Equal(Blue, host.Picture().Read()[0]);
        second.Enabled = false;
        host.Step();
        Assert.Equal(Red, host.Picture().Read()[0]);
    }

    [Fact]
    public void A_pipeline_creates_its_features_when_loaded_and_disposes_them_when_unloaded()
    {
        using HeadlessHost host = Start();
        Assert.Equal(["Create 7"], TestFeature.Life);
        Bundle bundle = Open(("pipeline0.pipeline",
            """[ { "type": "Unknown" }, { "type": "Engine.Tests.Rendering.PassTests+TestFeature", "fields": { "Number": 8 } } ]"""));
        Pipeline pipeline = bundle.Load<Pipeline>("pipeline0.pipeline")!;
        Assert.Single(pipeline.Features);
        Assert.Single(host.Entries);
        bundle.Unload();
        Assert.Equal(["Create 7", "Create 8", "Dispose 8"], TestFeature.Life);
    }

    /// <summary>A camera of 2 × 2 pixels that a quad at the origin fills, and a pipeline of one feature.</summary>
    private static HeadlessHost Start()
    {
        var host = new HeadlessHost(new() { Width = 2, Height = 2 }, drawing: true);
        TestFeature.Life.Clear();
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Orthographic = true;
        camera.HalfHeight = 0.5f;
        camera.Near = 0;
        camera.Far = 10;
        camera.Transform.Position = new(0, 0, -5);
        Open(("pipeline0.pipeline", """[ { "type": "Engine.Tests.Rendering.PassTests+TestFeature", "fields": { "Number": 7 } } ]"""))
            .Load<Pipeline>("pipeline0.pipeline");
        return host;
    }

    private static DrawnMesh Quad(Color32 color)
    {
        var quad = new SceneObject("quad").Add<DrawnMesh>();
        (quad.Mesh, quad.SharedMaterial) = (BuiltIn.Load<Mesh>("Quad"), new Material(Shader.Find("UI/Default")!));
        quad.SharedMaterial.Set("_Color", (Color)color);
        return quad;
    }

    public sealed class TestFeature : RenderFeature
    {
        public static readonly List<string> Life = [];

        public int Number;

        protected override void Create() => Life.Add("Create " + Number);
        protected override void Collect(PassList passes, FrameData frame) => collect?.Invoke(passes, frame);
        protected override void Dispose() => Life.Add("Dispose " + Number);
    }

    private sealed class TestPass : RenderPass
    {
        public Action<TestPass, CommandList, FrameData>? OnSetup;
        public Action<RenderContext, FrameData>? OnDraw;
        public Action<CommandList, FrameData>? OnRun;

        protected override void CameraSetup(CommandList commands, FrameData frame) => OnSetup?.Invoke(this, commands, frame);

        protected override void Execute(RenderContext context, FrameData frame)
        {
            calls.Add(Label);
            OnDraw?.Invoke(context, frame);
            CommandList commands = CommandList.Rent("test");
            OnRun?.Invoke(commands, frame);
            commands.Execute();
            commands.GiveBack();
        }
    }

    private sealed class SwapEffect : StageBehaviour, IPictureEffect
    {
        public void Apply(TargetTexture picture, TargetTexture result) => Drawing.Blit(picture, result, new Material(Shader.Find("Swap")!));
    }
}
