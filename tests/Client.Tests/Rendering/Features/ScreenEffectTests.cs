using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Tests.Graphics;
using static Client.Tests.Rendering.Features.FeatureScene;

namespace Client.Tests.Rendering.Features;

public sealed class ScreenEffectTests
{
    internal const string FogFields = """ "renderPassEvent": 450, "passMaterial": "@fog.material" """;
    internal const string BlurFields = """ "blurMaterial": "@blur.material", "frostMaterial": "@frost.material" """;

    [Fact]
    public void Fog_grows_with_the_distance_and_spares_previews()
    {
        using var scene = new FeatureScene();
        Color32[] plain = scene.Draw();
        var feature = scene.Load<FogRenderFeature>(FogFields);
        scene.Draw();
        scene.AssertGround(Lit, 0, -4);
        scene.AssertGround(Lit * (1 - (MathF.Sqrt(200) - 12) / 8), 0, 0);
        scene.AssertGround(0, 0, 8);

        scene.Camera.Kind = CameraKind.Preview;
        Assert.Equal(plain, scene.Draw());
        scene.Camera.Kind = CameraKind.Game;
        feature.Enabled = false;
        Assert.Equal(plain, scene.Draw());
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void Fog_spares_a_near_tower_that_stands_before_the_sky()
    {
        using var scene = new FeatureScene();
        scene.Camera.Transform.Angles = default;
        Add("Cube", new(0, 10, -5), new(1, 4, 1));
        scene.Draw();
        Color tower = scene.At(0, 11, -5);
        scene.Load<FogRenderFeature>(FogFields);
        scene.Draw();
        Assert.Equal(tower, scene.At(0, 11, -5));
        Assert.Equal(Content.Blue, scene.At(200, 11, 500).To32());
    }

    [Fact]
    public void Fog_without_a_material_logs_in_every_frame()
    {
        using var scene = new FeatureScene();
        Color32[] plain = scene.Draw();
        scene.Load<FogRenderFeature>();
        scene.Host.Step();
        Assert.Equal(plain, scene.Draw());
        Assert.Equal(Enumerable.Repeat("\u00FB\uFFFD\uFFFD\uFFFD\u00F2\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD", 2), scene.Host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void A_dialog_shows_the_blurred_screenshot_until_the_next_capture()
    {
        using var scene = new FeatureScene();
        scene.UiCamera.PipelineIndex = 1;
        var feature = scene.Load<BlurBackgroundRenderFeature>(BlurFields);
        Add("Quad", new(0, 0, 5), new(20, 4, 1), "UI").SharedMaterial = feature.frostMaterial;
        var screenshot = new TargetTexture(160, 120);
        screenshot.Write([.. Enumerable.Range(0, 160 * 120).Select(i => i % 160 < 80 ? Content.Black : Content.White)]);

        BlurBackgroundRenderFeature.Instance!.SetScreenShot(screenshot);
        feature.EnableCapture = true;
        Color32[] blurred = scene.Draw();
        Assert.Equal((false, Time.Frame), (feature.EnableCapture, feature.CaptureFrameIndex));
        Assert.Equal([(80, 60), (40, 30), (20, 15), (10, 7)],
            Enumerable.Range(0, 4).Select(level => feature.frostMaterial!.GetTexture("_BlurTexture_" + level)!).Select(level => (level.Width, level.Height)));
        byte[] row = [.. blurred[(60 * 160)..(61 * 160)].Select(pixel => pixel.R)];
        Assert.Equal(row.Order(), row);
        Assert.True(row[0] == 0 && row[^1] > 245 && row.Count(red => red is > 20 and < 235) > 6);

        // A request without a screenshot is used up and changes nothing.
        feature.SetScreenShot(null);
        feature.EnableCapture = true;
        Assert.Equal(blurred, scene.Draw());
        Assert.False(feature.EnableCapture);

        scene.Unload();
        Assert.True(screenshot != null);
        Assert.Null(BlurBackgroundRenderFeature.Instance);
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void A_capture_waits_for_both_materials_and_works_for_a_tiny_camera()
    {
        using var scene = new FeatureScene();
        var feature = scene.Load<BlurBackgroundRenderFeature>(""" "blurMaterial": "@blur.material" """);
        scene.Host.Resize(9, 3);
        feature.SetScreenShot(new(4, 4));
        feature.EnableCapture = true;
        scene.Host.Step();
        Assert.True(feature.EnableCapture);

        feature.frostMaterial = new(Shader.Find("UI/Frost")!);
        scene.Host.Step();
        Assert.True(feature.frostMaterial.GetTexture("_BlurTexture_3") is { Width: 1, Height: 1 });
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void An_effect_of_the_ui_camera_shows_the_grabbed_world_until_it_is_switched_off_or_unloaded()
    {
        using var scene = new FeatureScene();
        Material effect = Add("Quad", new(0, 0, 5), new(4), "UI", "Stage/Distortion").SharedMaterial!;
        effect.SetKeyword("_LUMEK_GRAB_ON", on: true);
        effect.Set("_TintColor", new Color(0.5f, 1, 1));
        Color32[] plain = scene.Draw();
        var feature = scene.Load<LumekGrab>();
        scene.Draw();
        scene.AssertGround(Lit / 2, 0, 0);
        Assert.Equal(Lit, scene.At(0, 0, 0).G, 0.02f);

        feature.Enabled = false;
        Assert.Equal(plain, scene.Draw());
        feature.Enabled = true;
        scene.Draw();
        scene.Unload();
        Assert.Equal(plain, scene.Draw());
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void A_still_frame_with_all_features_allocates_nothing()
    {
        using var scene = new FeatureScene();
        Pipeline pipeline = UseAllFeatures(scene);
        Assert.Equal(0, Allocations.Of(() => scene.Host.Step(), times: 3, warmUp: 3));

        // The large grab is too slow in software for the frames that it takes the cache to become clean.
        pipeline.Features[0].Enabled = false;
        Assert.Equal(0, Allocations.Of(() => scene.Host.Step(), times: 60, warmUp: 50));
        Assert.Empty(scene.Host.Entries);
    }

    private static Pipeline UseAllFeatures(FeatureScene scene)
    {
        Pillar(-3, 2).RenderingLayers = 8;
        Character();
        DrawnMesh effect = Add("Quad", new(3, 1, 0), Vector3.One, "Cinema", "Stage/Distortion");
        effect.SceneObject.Add<MaterialValuePropertyDriver>().infos = [new() { name = "_Strength" }];
        scene.AddShadowCache();
        scene.Camera.SceneObject.Add<BlitFrameBufferToTexture>();
        scene.Camera.SceneObject.Add<CustomDepthTexture>();
        return scene.Load(
            Entry<LumekGrab>(),
            Entry<QuonCustomShadowRenderFeature>(ShadowCacheTests.Fields),
            Entry<RoleShadowFeature>(CharacterShadowTests.Fields),
            Entry<FasterRenderFeature>(),
            Entry<OutlineRenderFeature>(""" "settings": { "outlineMaterial": "@outline.material", "outlineLayerMask": ["Avatar"] } """),
            Entry<FogRenderFeature>(FogFields),
            Entry<BlurBackgroundRenderFeature>(BlurFields),
            Entry<AfterTransparentRender>(""" "settings": { "layer": ["Cinema"], "applyBlur": true } """));
    }
}
