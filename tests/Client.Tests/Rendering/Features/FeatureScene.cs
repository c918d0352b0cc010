using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Tests.Graphics;
using ShadowCache;

namespace Client.Tests.Rendering.Features;

/// <summary>
/// A ground under a sun that casts shadows towards +x, a camera "World" pitched by 45° on pipeline 1, and a UI camera over it
/// that draws a green badge in the top left corner.
/// </summary>
internal sealed class FeatureScene : IDisposable
{
    private static readonly (string, object)[] materials =
    [
        ("outline.material", """{ "shader": "Stage/Outline", "values": { "_OutlineColor": [1, 0, 0, 1], "_OutlineWidth": 3 } }"""),
        ("fog.material", """{ "shader": "Stage/Fog", "values": { "_FogColor": [0, 0, 1, 1], "_FogStart": 12, "_FogEnd": 20 } }"""),
        ("blur.material", """{ "shader": "Hidden/GaussianBlur" }"""),
        ("frost.material", """{ "shader": "UI/Frost", "values": { "_Blur": 0 } }"""),
    ];

    private readonly string? program;

    /// <param name="missingShader">The name of a built-in shader file that the program lacks.</param>
    public FeatureScene(string? missingShader = null, bool drawing = true)
    {
        program = missingShader == null ? null : CopyShadersExcept(missingShader);
        Host = new(new() { Width = 160, Height = 120, Program = program }, drawing);
        Camera = new SceneObject("World").Add<Camera>();
        Camera.PipelineIndex = 1;
        Camera.FieldOfView = 40;
        Camera.Shows = new(~LayerSet.Of("UI").Bits);
        Camera.Transform.Position = new(0, 10, -10);
        Camera.Transform.LookAt(Vector3.Zero);
        Sun = new SceneObject("Sun").Add<Light>();
        Sun.Transform.Forward = new(1, -1, 0);
        Ground = Add("Quad", Vector3.Zero, new(400, 400, 1));
        Ground.Transform.Angles = new(90, 0, 0);
        Ground.CastsShadows = false;
        Ground.SharedMaterial!.SetPass("PlannarShadow", on: false);

        UiCamera = new SceneObject("UI").Add<Camera>();
        UiCamera.Depth = 1;
        UiCamera.ClearsColor = false;
        UiCamera.Orthographic = true;
        UiCamera.Shows = LayerSet.Of("UI");
        Add("Quad", new(-6, 4.5f, 5), Vector3.One, "UI", "UI/Default").SharedMaterial!.Set("_Color", (Color)Content.Green);
    }

    public HeadlessHost Host { get; }
    public Camera Camera { get; }
    public Camera UiCamera { get; }
    public Light Sun { get; }
    public DrawnMesh Ground { get; }

    /// <summary>The image of the last <see cref="Draw"/>.</summary>
    public Texture Image { get; private set; } = null!;

    /// <summary>The bundle of the pipeline loaded last.</summary>
    public Bundle? Bundle { get; private set; }

    /// <summary>The red of the ground in the sun, and with ambient light only.</summary>
    public static float Lit => 0.8f * (0.35f + 0.7071f);
    public static float Shadowed => 0.8f * 0.35f;

    public static DrawnMesh Add(string mesh, Vector3 position, Vector3 size, string layer = "Default", string shader = "Stage/Lit")
    {
        var drawn = new SceneObject(mesh) { Layer = Layers.Number(layer) }.Add<DrawnMesh>();
        drawn.Mesh = BuiltIn.Load<Mesh>(mesh);
        drawn.SharedMaterial = new(Shader.Find(shader)!);
        drawn.SharedMaterial.Set("_Color", new Color(0.8f, 0.8f, 0.8f));
        drawn.Transform.Position = position;
        drawn.Transform.LocalScale = size;
        return drawn;
    }

    /// <summary>A pillar of 1 × 3 × 1 on the ground. Its shadow covers the point two units to its right.</summary>
    public static DrawnMesh Pillar(float x, float z, string layer = "Default") => Add("Cube", new(x, 1.5f, z), new(1, 3, 1), layer);

    /// <summary>A character with a body two units high and a head above it, set up for its own shadow.</summary>
    public static UniqueShadowController Character()
    {
        var root = new SceneObject("Character");
        DrawnMesh body = Add("Cube", new(0, 1, 0), new(1, 2, 1.5f), "Avatar"), head = Add("Sphere", new(0, 3.5f, 0), new(1.2f), "Avatar");
        body.SceneObject.Tag = body.Name = "Body";
        head.SceneObject.Tag = head.Name = "Head";
        body.Transform.SetParent(root.Transform, keepWorld: true);
        head.Transform.SetParent(root.Transform, keepWorld: true);
        var controller = root.Add<UniqueShadowController>();
        controller.mask = LayerSet.Of("Avatar");
        controller.UpdateRenderer();
        return controller;
    }

    public ShadowCacheCamera AddShadowCache()
    {
        var cache = new SceneObject("Cache") { Active = false }.Add<ShadowCacheCamera>();
        cache.renderCamera = Camera;
        cache.mainLight = Sun;
        cache.terrainBaseHeight = -1;
        cache.terrainHeight = 5;
        cache.SceneObject.Active = true;
        return cache;
    }

    /// <summary>Loads a pipeline of one feature with these JSON members.</summary>
    public T Load<T>(string fields = "") where T : RenderFeature => (T)Load(Entry<T>(fields)).Features[0];

    public Pipeline Load(params string[] entries)
    {
        Bundle = Content.Open([("pipeline1.pipeline", $"[{string.Join(',', entries)}]"), .. materials]);
        return Bundle.Load<Pipeline>("pipeline1.pipeline")!;
    }

    public static string Entry<T>(string fields = "") => $$"""{ "type": "{{typeof(T).FullName}}", "fields": { {{fields}} } }""";

    public void Unload() => Bundle!.Unload();

    /// <summary>Draws a frame and checks that the UI camera's badge is untouched.</summary>
    public Color32[] Draw()
    {
        Host.Step();
        Image = Host.Picture();
        Assert.Equal(Content.Green, Image.Sample(0.05f, 0.95f).To32());
        return Image.Read();
    }

    public Color At(float x, float y, float z, float pixelsRight = 0, float pixelsUp = 0)
    {
        Vector3 seen = (Camera.Projection * Camera.View).Point(new(x, y, z));
        return Image.Sample(seen.X / 2 + 0.5f + pixelsRight / Image.Width, seen.Y / 2 + 0.5f + pixelsUp / Image.Height);
    }

    public void AssertGround(float expectedRed, float x, float z) => Assert.Equal(expectedRed, At(x, 0, z).R, tolerance: 0.03f);

    public void Dispose()
    {
        Host.Dispose();
        if (program != null)
            Directory.Delete(program, recursive: true);
    }

    private static string CopyShadersExcept(string missing)
    {
        DirectoryInfo folder = Directory.CreateTempSubdirectory("quon-");
        string shaders = folder.CreateSubdirectory("resources/shaders").FullName;
        var builtIn = new DirectoryInfo(Path.Combine(AppContext.BaseDirectory, "resources/shaders"));
        foreach (FileInfo file in builtIn.GetFiles().Where(file => file.Name != missing))
            file.CopyTo(Path.Combine(shaders, file.Name));
        return folder.FullName;
    }
}
