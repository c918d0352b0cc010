using System.Text;
using BenchmarkDotNet.Attributes;
using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using ShadowCache;

namespace Bench;

/// <summary>A still frame with 900 static casters and all render features but the fixed-size grab, whose copy would drown the rest in software.</summary>
[MemoryDiagnoser]
public class RenderFeatureBench
{
    private const string Pipeline = """
        [ { "type": "QuonCustomShadowRenderFeature", "fields": { "passSettings": { "CamNeedShadow": ["World"] } } },
          { "type": "RoleShadowFeature", "fields": { "_settings": { "renderPassEvent": 250, "overRenderLayer": ["Avatar"],
            "shadowmapResolutionX": 256, "shadowmapResolutionY": 256, "shadowmapsize": [512, 512] } } },
          { "type": "FasterRenderFeature" },
          { "type": "OutlineRenderFeature", "fields": { "settings": { "outlineMaterial": "@outline.material", "outlineLayerMask": ["Avatar"] } } },
          { "type": "FogRenderFeature", "fields": { "renderPassEvent": 450, "passMaterial": "@fog.material" } },
          { "type": "BlurBackgroundRenderFeature" },
          { "type": "AfterTransparentRender" } ]
        """;

    private const int Frames = 20;

    private HeadlessHost host = null!;
    private ShadowCacheCamera cache = null!;

    [GlobalSetup]
    public void Start()
    {
        host = new HeadlessHost(new() { Width = 160, Height = 120 }, drawing: true);
        var camera = new SceneObject("World").Add<Camera>();
        camera.FieldOfView = 40;
        camera.Transform.Position = new(0, 40, -40);
        camera.Transform.LookAt(Vector3.Zero);
        var sun = new SceneObject("Sun").Add<Light>();
        sun.Transform.Forward = new(1, -1, 0);
        cache = new SceneObject("Cache") { Active = false }.Add<ShadowCacheCamera>();
        cache.renderCamera = camera;
        cache.mainLight = sun;
        cache.shadowCacheRemainTime = int.MaxValue;
        cache.SceneObject.Active = true;
        // The cache's start-up frames, while they are still cheap.
        host.Step(frames: 110);

        AddObjects();
        LoadPipeline();
        host.Step(frames: 5);
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark(Baseline = true, OperationsPerInvoke = Frames)]
    public void DirtyShadowCache() => Draw(enableCache: false);

    [Benchmark(OperationsPerInvoke = Frames)]
    public void CleanShadowCache() => Draw(enableCache: true);

    private static void AddObjects()
    {
        var scenery = new Material(Shader.Find("Stage/Lit")!);
        scenery.SetPass("PlannarShadow", on: false);
        for (int i = 0; i < 900; i++)
            AddSphere(scenery, new(i % 30 * 2 - 30, 0.5f, i / 30 * 2 - 20), parent: null).RenderingLayers = 8;

        var character = new SceneObject("Character").Add<UniqueShadowController>();
        character.mask = LayerSet.Of("Avatar");
        foreach (var (tag, height) in new[] { ("Body", 1), ("Head", 2) })
        {
            SceneObject part = AddSphere(new(scenery.Shader), new(1, height, 1), character.Transform).SceneObject;
            part.Tag = tag;
            part.Layer = Layers.Number("Avatar");
        }

        character.UpdateRenderer();
    }

    private static DrawnMesh AddSphere(Material material, Vector3 position, Transform? parent)
    {
        var drawn = new SceneObject("Sphere", parent).Add<DrawnMesh>();
        drawn.Mesh = BuiltIn.Load<Mesh>("Sphere");
        drawn.SharedMaterial = material;
        drawn.Transform.Position = position;
        return drawn;
    }

    private static void LoadPipeline()
    {
        string path = Path.Combine(Folders.Temporary, "features.bundle");
        (string Path, string Text)[] files =
        [
            ("pipeline0.pipeline", Pipeline),
            ("outline.material", """{ "shader": "Stage/Outline" }"""),
            ("fog.material", """{ "shader": "Stage/Fog" }"""),
        ];
        Bundle.Write(path, files.Select(file => (file.Path, Encoding.UTF8.GetBytes(file.Text))));
        Bundle.Open(path)!.Load<Pipeline>("pipeline0.pipeline");
    }

    private void Draw(bool enableCache)
    {
        cache.enableCache = enableCache;
        host.Step(frames: Frames);
        Module<GraphicsState>.Current.Card!.Gl.Finish();
    }
}
