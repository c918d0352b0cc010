using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using static Client.Tests.Rendering.Features.FeatureScene;

namespace Client.Tests.Rendering.Features;

public sealed class FrameCopyTests
{
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 3)]
    [InlineData(0, 11)]
    public void An_effect_is_drawn_once_over_the_copy_that_it_samples(int uiPipeline, int downSample)
    {
        using var scene = new FeatureScene();
        scene.UiCamera.PipelineIndex = uiPipeline;
        Color32[] plain = scene.Draw();
        DrawnMesh effect = Effect("Cinema");
        var feature = scene.Load<AfterTransparentRender>($$""" "settings": { "layer": ["Cinema"], "opaqueTextureDownSample": {{downSample}} } """);
        scene.Host.Step(frames: 3);
        scene.Draw();
        Assert.Equal(Lit / 2, scene.At(0, 2, 0).R, 0.02f);

        feature.Enabled = false;
        Assert.Equal(plain, scene.Draw());
        feature.Enabled = true;
        effect.SceneObject.Active = false;
        Assert.Equal(plain, scene.Draw());
        Assert.Empty(scene.Host.Entries);
    }

    [Theory]
    [InlineData(null, true)]
    [InlineData("blur.shader", false)]
    public void The_copy_is_blurred_when_the_shader_is_there(string? missingShader, bool isBlurred)
    {
        using var scene = new FeatureScene(missingShader);
        Pillar(0, 2);
        Effect("Cinema");
        var feature = scene.Load<AfterTransparentRender>(""" "settings": { "layer": ["Cinema"], "opaqueTextureDownSample": 0, "blurScale": 2 } """);
        Color32[] sharp = scene.Draw();
        feature.settings.applyBlur = true;
        Assert.Equal(isBlurred, !sharp.SequenceEqual(scene.Draw()));
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void Frame_buffer_copies_feed_effects_follow_the_window_and_end_with_the_component()
    {
        using var scene = new FeatureScene();
        Effect("Default").SharedMaterial!.Set("_SoftDistance", 2);
        Color32[] plain = scene.Draw();
        var copier = scene.Camera.SceneObject.Add<BlitFrameBufferToTexture>();
        scene.Draw();
        Assert.Equal(Lit / 2, scene.At(0, 2, 0).R, 0.02f);
        Assert.InRange(scene.At(0, 0.3f, 0).R, Lit * 0.8f, Lit * 0.95f);

        TargetTexture first = copier.colorRT!;
        scene.Host.Resize(320, 240);
        scene.Draw();
        Assert.True(first == null && copier.depthTex is { Width: 320, Height: 240 });

        scene.Host.Resize(160, 120);
        EngineObject.DestroyNow(copier);
        Assert.True(copier.colorRT == null && copier.depthRT == null && copier.depthTex == null);
        Assert.Equal(plain, scene.Draw());
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void The_custom_depth_texture_stops_for_good_when_disabled_and_needs_a_camera()
    {
        using var scene = new FeatureScene();
        Assert.Null(new SceneObject("No camera").Add<CustomDepthTexture>().depthTex);
        var copier = scene.Camera.SceneObject.Add<CustomDepthTexture>();
        scene.Draw();
        Assert.Equal(Lit, copier.colorRT!.Sample(0.5f, 0.5f).R, 0.02f);
        Color32[] depth = copier.depthTex!.Read();

        copier.Enabled = false;
        copier.Enabled = true;
        Add("Cube", new(0, 8, -8), Vector3.One);
        scene.Draw();
        Assert.Equal(depth, copier.depthTex.Read());
        EngineObject.DestroyNow(scene.Camera.SceneObject);
        Assert.True(copier.colorRT == null && copier.depthRT == null && copier.depthTex == null);
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void Drivers_move_valid_values_to_their_limits_and_share_one_block()
    {
        using var scene = new FeatureScene(drawing: false);
        DrawnMesh first = Pillar(0, 0), second = Pillar(2, 0);
        first.SceneObject.Add<MaterialValuePropertyDriver>().infos =
        [
            new() { name = "_Rising", speed = 0.25f },
            new() { name = "_Falling", value = 1, speed = -5, minValue = 0.25f },
            new() { name = "_Outside", value = 2, speed = -1 },
            new() { name = "_Off", speed = 1, enabled = false },
            new() { speed = 1 },
        ];
        second.SceneObject.Add<MaterialValuePropertyDriver>().infos = [new() { name = "_Own", speed = 9 }];
        new SceneObject("No renderer").Add<MaterialValuePropertyDriver>().infos = [new() { name = "_Off", speed = 1 }];
        scene.Host.Step(seconds: 1, frames: 2);

        var block = new PropertyBlock();
        second.ReadBlock(block);
        Assert.Equal([0.5f, 0.25f, 0, 0, 0, 1], new[] { "_Rising", "_Falling", "_Outside", "_Off", "", "_Own" }.Select(name => block.GetFloat(name)));
        Assert.Empty(scene.Host.Entries);
    }

    /// <summary>An upright quad that shows the scene behind it with half its red.</summary>
    private static DrawnMesh Effect(string layer)
    {
        DrawnMesh effect = Add("Quad", new(0, 2, 0), new(4), layer, "Stage/Distortion");
        Material material = effect.SharedMaterial!;
        material.Set("_TintColor", new Color(0.5f, 1, 1));
        material.Set("_Strength", 0);
        return effect;
    }
}
