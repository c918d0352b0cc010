using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Tests.Graphics;
using static Client.Tests.Rendering.Features.FeatureScene;

namespace Client.Tests.Rendering.Features;

public sealed class ExtraPassTests
{
    private const string PlanarFields = """ "LightDirection": [-1, 1, 0, 0], "shadowColor": [0, 0, 0, 0.5] """;

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Planar_shadows_darken_the_far_side_once_and_vanish_with_feature_or_object(int uiPipeline)
    {
        using var scene = new FeatureScene();
        scene.UiCamera.PipelineIndex = uiPipeline;
        Color32[] empty = scene.Draw();
        DrawnMesh[] pillars = [Pillar(0, 0), Pillar(-1.2f, 0.2f)];
        Color32[] plain = scene.Draw();
        var feature = scene.Load<FasterRenderFeature>(PlanarFields);
        feature.shadowColor = Color.White;

        Color32[] shadowed = scene.Draw();
        scene.AssertGround(Lit / 2, 2, 0);
        scene.AssertGround(Lit, -3, 0);
        Assert.All(plain.Zip(shadowed).Where(pixel => pixel.First != pixel.Second), pixel => Assert.Equal(Lit / 2, pixel.Second.R / 255f, 0.02f));

        feature.Enabled = false;
        Assert.Equal(plain, scene.Draw());
        feature.Enabled = true;
        Array.ForEach(pillars, pillar => EngineObject.DestroyNow(pillar.SceneObject));
        Assert.Equal(empty, scene.Draw());
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void Unloading_a_pipeline_brings_an_earlier_one_of_its_name_back_with_its_values()
    {
        using var scene = new FeatureScene();
        Pillar(0, 0);
        scene.Load<FasterRenderFeature>(PlanarFields);
        Color32[] shadowed = scene.Draw();
        scene.Load<FasterRenderFeature>(""" "LightDirection": [1, 1, 0, 0] """);
        Assert.NotEqual(shadowed, scene.Draw());
        scene.Unload();
        Assert.Equal(shadowed, scene.Draw());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_distant_planar_shadow_stays_on_the_ground_and_off_the_feet(bool orthographic)
    {
        using var scene = new FeatureScene();
        scene.Camera.Transform.Position = new(0, 200, -200);
        scene.Camera.FieldOfView = 1.5f;
        scene.Camera.Orthographic = orthographic;
        Pillar(0, 0);
        scene.Draw();
        Color feet = scene.At(0, 0.4f, -0.5f);

        scene.Load<FasterRenderFeature>(""" "LightDirection": [0, 1, 1, 0], "shadowColor": [0, 0, 0, 0.5] """);
        scene.Draw();
        Assert.Equal(feet, scene.At(0, 0.4f, -0.5f));
        for (float z = -3; z < -0.9f; z += 0.1f)
            scene.AssertGround(Lit / 2, 0, z);
    }

    [Fact]
    public void The_outline_surrounds_the_figures_of_its_layers()
    {
        using var scene = new FeatureScene();
        scene.UiCamera.PipelineIndex = 1;
        Pillar(-4, 0);
        Color32[] empty = scene.Draw();
        DrawnMesh figure = Add("Sphere", new(0, 2, 0), new(2), "Avatar");
        Color32[] plain = scene.Draw();
        var feature = scene.Load<OutlineRenderFeature>(""" "settings": { "outlineMaterial": "@outline.material", "outlineLayerMask": ["Avatar"] } """);

        Color32[] outlined = scene.Draw();
        // The figure's radius is 13 pixels.
        for (float angle = 0; angle < MathF.Tau; angle += 0.3f)
        {
            Assert.Equal([false, true, false], new[] { 11, 14.4f, 18 }.Select(radius =>
                scene.At(0, 2, 0, radius * MathF.Cos(angle), radius * MathF.Sin(angle)) is { R: > 0.9f, G: < 0.3f }));
        }

        Assert.DoesNotContain(Content.Red, outlined.Where((_, i) => i % 160 < 55));

        feature.Enabled = false;
        Assert.Equal(plain, scene.Draw());
        feature.Enabled = true;
        figure.SceneObject.Active = false;
        Assert.Equal(empty, scene.Draw());
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void The_outline_is_closed_where_a_figure_stands_on_the_ground()
    {
        using var scene = new FeatureScene();
        Color32[] empty = scene.Draw();
        Character();
        Color32[] plain = scene.Draw();
        scene.Load<OutlineRenderFeature>(""" "settings": { "outlineMaterial": "@outline.material", "outlineLayerMask": ["Avatar"] } """);
        Color32[] outlined = scene.Draw();

        Assert.All(Enumerable.Range(0, plain.Length).Where(i => plain[i] != empty[i]), i => Assert.Equal(plain[i], outlined[i]));
        Assert.True(scene.At(0, 0, -0.75f, pixelsUp: -1.5f) is { R: > 0.9f, G: < 0.3f });
    }

    [Theory]
    [InlineData(0)]
    [InlineData(75)]
    [InlineData(105)]
    [InlineData(180)]
    public void The_outline_surrounds_both_sides_of_a_cape_without_filling_them(float angle)
    {
        using var scene = new FeatureScene();
        scene.Camera.Transform.Angles = default;
        DrawnMesh cape = Add("Quad", new(0, 10, 0), new(4, 4, 1), "Avatar");
        cape.SharedMaterial!.IsDoubleSided = true;
        cape.Transform.Angles = new(0, angle, 0);
        scene.Draw();
        Color plain = scene.At(0, 10, 0);
        scene.Load<OutlineRenderFeature>(""" "settings": { "outlineMaterial": "@outline.material", "outlineLayerMask": ["Avatar"] } """);
        scene.Draw();
        Assert.Equal(plain, scene.At(0, 10, 0));
        Assert.Equal(Content.Red, scene.At(0, 12, 0, pixelsUp: 1.5f).To32());
    }

    [Fact]
    public void An_outline_without_a_material_logs_once_and_ignores_one_set_later()
    {
        using var scene = new FeatureScene();
        Pillar(0, 0);
        Color32[] plain = scene.Draw();
        var feature = scene.Load<OutlineRenderFeature>(""" "settings": { "outlineLayerMask": -1 } """);
        feature.settings.outlineMaterial = new(Shader.Find("Stage/Outline")!);
        Assert.Equal(plain, scene.Draw());
        Assert.Equal("Outline material is not assigned in the render feature settings.", Assert.Single(scene.Host.Entries).Text);
    }

    [Theory]
    [InlineData(3000, 2000, "Avatar", true)]
    [InlineData(2001, 3000, "Avatar", false)]
    [InlineData(0, 5000, "Building", false)]
    public void The_depth_pre_pass_draws_its_queues_and_layers_before_the_opaques(int queue, int otherQueue, string layer, bool isDrawn)
    {
        using var scene = new FeatureScene();
        Pillar(0, 0, "Avatar").SharedMaterial!.SetPass("UniversalForward", on: false);
        Pillar(3, 0, "Avatar");
        scene.Draw();
        Color other = scene.At(3, 3, 0);
        var settings = new DrawPreZPass.Settings { overlayQueueMin = queue, overlayQueueMax = otherQueue, overRenderLayer = LayerSet.Of(layer) };
        scene.Load<GamePasses>().Passes.Add(new DrawPreZPass(settings));

        scene.Draw();
        Assert.Equal(isDrawn ? 0 : Lit, scene.At(0, 2, 0).R, 0.02f);
        Assert.Equal(other, scene.At(3, 3, 0));
    }

    [Fact]
    public void The_overdraw_view_counts_layers_for_scene_view_cameras_only()
    {
        using var scene = new FeatureScene();
        scene.UiCamera.PipelineIndex = 1;
        Pillar(0, 0);
        Add("Quad", new(0, 3, -2), new(1), shader: "UI/Default");
        Color32[] plain = scene.Draw();
        Shader shader = Shader.Find("Stage/Overdraw")!;
        scene.Load<GamePasses>().Passes.AddRange(
            new OverDrawPreviewPass("Opaque", (0, 2500), shader, PassEvent.AfterOpaques, isOpaque: true),
            new OverDrawPreviewPass("Transparent", (2501, 5000), shader, PassEvent.AfterTransparents, isOpaque: false),
            new OverDrawPreviewPass("Show", (0, 5000), shader, PassEvent.AfterRendering, isOpaque: false));
        Assert.Equal(plain, scene.Draw());

        scene.Camera.Kind = CameraKind.SceneView;
        scene.Host.Step();
        scene.Draw();
        Assert.Equal([1, 2, 3], new[] { scene.At(3, 0, 0), scene.At(0, 3, 0), scene.At(0, 3, -2) }.Select(heat => MathF.Round(heat.R * 3)));
        Assert.Empty(scene.Host.Entries);
    }

    /// <summary>Adds passes the way a game's own feature would.</summary>
    public sealed class GamePasses : RenderFeature
    {
        public List<RenderPass> Passes { get; } = [];

        protected override void Collect(PassList passes, FrameData frame) => Passes.ForEach(passes.Add);
    }
}
