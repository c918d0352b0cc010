using System.Text;
using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using ShadowCache;

namespace Bench;

/// <summary>Static shadow casters, a character and all render features except the fixed-size grab, whose copy would dominate on a software GPU.</summary>
internal sealed class FeatureScene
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

    public FeatureScene(int casters)
    {
        Host = new HeadlessHost(new() { Width = 160, Height = 120 }, drawing: true);
        Camera = new SceneObject("World").Add<Camera>();
        Camera.FieldOfView = 40;
        Camera.Transform.Position = new(0, 40, -40);
        Camera.Transform.LookAt(Vector3.Zero);
        var sun = new SceneObject("Sun").Add<Light>();
        sun.Transform.Forward = new(1, -1, 0);
        Cache = new SceneObject("Cache") { Active = false }.Add<ShadowCacheCamera>();
        Cache.renderCamera = Camera;
        Cache.mainLight = sun;
        Cache.shadowCacheRemainTime = int.MaxValue;
        Cache.SceneObject.Active = true;
        // Run the shadow cache's start-up frames while the scene is still empty and cheap.
        Host.Step(frames: 110);

        AddObjects(casters);
        LoadPipeline();
        Host.Step(frames: 5);
    }

    public HeadlessHost Host { get; }

    public Camera Camera { get; }

    public ShadowCacheCamera Cache { get; }

    /// <summary>Runs frames and waits until the GPU has drawn them.</summary>
    public void Draw(int frames)
    {
        Host.Step(frames: frames);
        Module<GraphicsState>.Current.Device!.Gl.Finish();
    }

    private static void AddObjects(int casters)
    {
        var scenery = new Material(Shader.Find("Stage/Lit")!);
        scenery.SetPass("PlannarShadow", on: false);
        for (int i = 0; i < casters; i++)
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
}
