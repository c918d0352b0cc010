using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using static Engine.Tests.Graphics.Content;

namespace Engine.Tests.Rendering;

public sealed class RandomRenderTests : IDisposable
{
    private const int Frames = 100, MaxDepth = 3;

    private static readonly int[] targetIds = [Shader.Property("_RandomA"), Shader.Property("_RandomB")];
    private static readonly int ownValueId = Shader.Property("_RandomOwn");
    private static RandomRenderTests test = null!;

    private readonly HeadlessHost host = new(new() { Width = 2, Height = 2 }, drawing: true);
    private readonly RenderLists lists = Module<RenderLists>.Current;
    private readonly GraphicsState graphics = Module<GraphicsState>.Current;
    private readonly List<Camera> cameras = [];
    private readonly List<(Bundle Bundle, Pipeline Pipeline)> pipelines = [];
    private readonly Dictionary<(RenderPass, Camera), (int Id, Color32 Color)> expected = [];
    private readonly HashSet<TargetTexture> seen = [];
    private readonly HashSet<string> problems = [];
    private Random random = null!;
    private int depth, serial, collected, cleanedCameras, cleanedFrames, checks;

    public RandomRenderTests() => test = this;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Each_camera_keeps_its_targets_and_values_whatever_the_render_hooks_do(int seed)
    {
        random = new(seed);
        AddControlCamera();
        for (int frame = 0; frame < Frames; frame++)
        {
            while (cameras.Count < 4)
                AddCamera();
            while (pipelines.Count < 2)
                LoadPipeline();
            Any(cameras).Enabled = true;
            Callbacks.Run(Act);
            host.Step();
            Check(lists.CurrentRenderer == null && (collected, collected) == (cleanedCameras, cleanedFrames), "A pass was not cleaned up.");
            Check(host.Picture().Read()[0] == Green, "The last camera is disturbed.");
            Assert.True(problems.Count == 0, $"Frame {frame}: {string.Join(' ', problems)}");
        }

        depth = MaxDepth;
        cameras.ForEach(EngineObject.DestroyNow);
        while (pipelines.Count > 0)
            UnloadPipeline(pipelines[0]);
        host.Step(frames: 100);
        Assert.DoesNotContain(seen, texture => texture != null);
        // Often no camera has a pipeline with passes that are on.
        Assert.True(checks > Frames / 10, $"Only {checks} passes ran.");
        Assert.DoesNotContain(host.Entries, entry => !entry.Text.Contains("on purpose") && !entry.Text.Contains("already rendering"));
    }

    public void Dispose() => host.Dispose();

    private void Check(bool isRight, string problem)
    {
        if (!isRight)
            problems.Add(problem);
    }

    private T Any<T>(IReadOnlyList<T> values) => values[random.Next(values.Count)];

    /// <summary>What game code may do: anything between frames, but only fail or try to render a camera in a render hook.</summary>
    private void Act()
    {
        if (depth == MaxDepth || random.Next(3) > 0)
            return;
        depth++;
        try
        {
            Camera camera = Any(cameras);
            switch (random.Next(lists.CurrentRenderer == null ? 16 : 2))
            {
                case 0: throw new FormatException("on purpose");
                case 2: Replace(camera); break;
                case 3: camera.Enabled = random.Next(4) > 0; break;
                case 4: EngineObject.DestroyNow(camera.Target); break;
                case 5: camera.Target = new(3, 2, random.Next(2) * 24); break;
                case 6: camera.SceneObject.Add<AnyEffect>(); break;
                case 7: EngineObject.DestroyNow(camera.SceneObject.Get<AnyEffect>()); break;
                case 8 when pipelines.Count > 0: UnloadPipeline(Any(pipelines)); break;
                case 9 when pipelines.Count < 3: LoadPipeline(); break;
                case 10 when pipelines.Count > 0: Any(Any(pipelines).Pipeline.Features).Enabled = random.Next(3) > 0; break;
                default: camera.Render(); break;
            }
        }
        finally
        {
            depth--;
        }
    }

    private void Replace(Camera camera)
    {
        cameras.Remove(camera);
        AddCamera();
        if (random.Next(2) == 0)
            EngineObject.DestroyNow(camera.SceneObject);
        else
            EngineObject.Destroy(camera);
    }

    private void AddCamera()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        camera.PipelineIndex = random.Next(2);
        camera.Depth = random.Next(3);
        cameras.Add(camera);
    }

    /// <summary>Adds a camera without passes that draws a green quad over everything else.</summary>
    private static void AddControlCamera()
    {
        var camera = new SceneObject("control").Add<Camera>();
        (camera.Depth, camera.PipelineIndex, camera.Orthographic, camera.HalfHeight) = (9, 9, true, 0.5f);
        camera.Transform.Position = new(0, 0, -5);
        var quad = new SceneObject("quad").Add<DrawnMesh>();
        (quad.Mesh, quad.SharedMaterial) = (BuiltIn.Load<Mesh>("Quad"), new(Shader.Find("UI/Default")!));
        quad.SharedMaterial.Set("_Color", (Color)Green);
    }

    private void LoadPipeline()
    {
        string path = $"pipeline{random.Next(2)}.pipeline", feature = $$"""{ "type": "{{typeof(AnyFeature).FullName}}" }""";
        Bundle bundle = Open((path, $"[{feature}, {feature}]"));
        pipelines.Add((bundle, bundle.Load<Pipeline>(path)!));
    }

    private void UnloadPipeline((Bundle Bundle, Pipeline) pipeline)
    {
        pipelines.Remove(pipeline);
        pipeline.Bundle.Unload();
    }

    public sealed class AnyFeature : RenderFeature
    {
        private readonly AnyPass early = new() { Event = PassEvent.BeforeOpaques }, late = new() { Event = PassEvent.AfterTransparents };
        private bool isUnloaded;

        protected override void Create() => test.Act();

        protected override void Collect(PassList passes, FrameData frame)
        {
            test.Check(!isUnloaded && Enabled, "A feature collects passes although it is off.");
            foreach (AnyPass pass in (AnyPass[])[late, early])
            {
                passes.Add(pass);
                test.collected++;
                test.Act();
            }
        }

        protected override void OnDisabled() => test.Act();

        protected override void Dispose()
        {
            test.Check(!isUnloaded, "A feature was unloaded twice.");
            isUnloaded = true;
            test.Act();
        }
    }

    /// <summary>Fills a temporary target with a colour of its own, and expects to find it again after each action.</summary>
    private sealed class AnyPass : RenderPass
    {
        protected override void CameraSetup(CommandList commands, FrameData frame)
        {
            test.expected.Remove((this, frame.Camera));
            int id = test.Any(targetIds), number = ++test.serial;
            commands.RentTarget(id, new() { Width = 1 + number % 2, Height = 1 });
            test.Act();
            var color = new Color32((byte)number, (byte)(number >> 8), 9);
            SetTarget(Target.Named(id));
            SetClear(ClearParts.Color, color);
            test.expected[(this, frame.Camera)] = (id, color);
        }

        protected override void Configure(CommandList commands, TextureInfo camera) => test.Act();

        protected override void Execute(RenderContext context, FrameData frame)
        {
            if (!test.expected.TryGetValue((this, frame.Camera), out var own))
                return;
            test.checks++;
            Camera camera = frame.Camera;
            TargetTexture? texture = test.lists.TemporaryTargets.Find(Target.Named(own.Id));
            int number = ++test.serial;
            CommandList commands = CommandList.Rent("own");
            commands.SetGlobal(ownValueId, number);
            commands.Execute();
            commands.GiveBack();
            Verify("before");
            try
            {
                test.Act();
            }
            finally
            {
                Verify("after");
            }

            void Verify(string moment)
            {
                test.Check(texture != null && texture.Read()[0] == own.Color, $"The target has lost its content {moment} an action.");
                test.Check(ReferenceEquals(test.graphics.DrawContext!.State.Color, texture), $"Another target is bound {moment} an action.");
                test.Check(ReferenceEquals(test.graphics.Globals.GetTexture(own.Id), texture), $"Shaders read another target {moment} an action.");
                test.Check(test.graphics.Globals.GetVector(ownValueId)?.X == number, $"Another camera's value is set {moment} an action.");
                test.Check(ReferenceEquals(frame.Camera, camera), $"The frame has another camera {moment} an action.");
                if (texture != null)
                    test.seen.Add(texture);
            }
        }

        protected override void CameraCleanup(CommandList commands)
        {
            test.cleanedCameras++;
            if (test.random.Next(2) == 0)
                commands.GiveBackTarget(test.Any(targetIds));
            else
                commands.GiveBack();
            test.Act();
        }

        protected override void FrameCleanup(CommandList commands)
        {
            test.cleanedFrames++;
            test.Act();
        }
    }

    private sealed class AnyEffect : StageBehaviour, IPictureEffect
    {
        public void Apply(TargetTexture picture, TargetTexture result)
        {
            test.seen.Add(result);
            test.Act();
            Drawing.Blit(picture, result);
        }
    }
}
