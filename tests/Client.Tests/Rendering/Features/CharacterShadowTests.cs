using Engine.Application;
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;
using Engine.Scene;
using static Client.Tests.Rendering.Features.FeatureScene;

namespace Client.Tests.Rendering.Features;

public sealed class CharacterShadowTests
{
    internal const string Fields = """
        "_settings": { "renderPassEvent": 250, "overRenderLayer": ["Avatar"], "headbias": [2, 2], "bodybias": [2, 2],
          "shadowmapResolutionX": 64, "shadowmapResolutionY": 64, "shadowmapsize": [128, 128], "UseVSM": false }
        """;

    [Theory]
    [InlineData(0, "false")]
    [InlineData(1, "true")]
    public void Head_and_body_cast_their_shadows_and_follow_the_character(int uiPipeline, string useVariance)
    {
        using var scene = new FeatureScene();
        scene.UiCamera.PipelineIndex = uiPipeline;
        scene.Load<RoleShadowFeature>(Fields.Replace("false", useVariance));
        UniqueShadowController character = Character();
        Pillar(-4, -3);

        scene.Draw();
        scene.AssertGround(Shadowed, 1.5f, 0);
        scene.AssertGround(Shadowed, 3.5f, 0);
        scene.AssertGround(Lit, 5, 0);
        scene.AssertGround(Lit, -1.5f, 0);
        scene.AssertGround(Lit, -2, -3);
        Assert.Equal(Lit, scene.At(0, 2, -0.3f).R, 0.03f);

        character.Transform.Position = new(0, 0, -3);
        character.Transform.Find("Head")!.SceneObject.Active = false;
        scene.Draw();
        scene.AssertGround(Shadowed, 1.5f, -3);
        scene.AssertGround(Lit, 3.5f, -3);
        scene.AssertGround(Lit, 1.5f, 0);
        scene.AssertGround(Lit, 3.5f, 0);

        character.Transform.Find("Head")!.SceneObject.Active = true;
        scene.Draw();
        character.Transform.Find("Body")!.SceneObject.Active = false;
        character.Transform.Position = Vector3.Zero;
        scene.Draw();
        scene.AssertGround(Lit, 3.5f, -3);
        Assert.Empty(scene.Host.Entries);
    }

    [Theory]
    [InlineData("controller disabled")]
    [InlineData("controller enabled again")]
    [InlineData("feature disabled")]
    [InlineData("pipeline unloaded")]
    [InlineData("pipeline replaced")]
    [InlineData("light missing")]
    public void The_shadow_does_not_stay_on_the_ground(string cause)
    {
        using var scene = new FeatureScene();
        var other = new SceneObject("Other").Add<UniqueShadowController>();
        UniqueShadowController character = Character();
        Color32[] plain = scene.Draw();
        var feature = scene.Load<RoleShadowFeature>(Fields);
        other.Enabled = false;
        Assert.NotEqual(plain, scene.Draw());

        character.Enabled = cause is not ("controller disabled" or "controller enabled again");
        character.Enabled = cause != "controller disabled";
        feature.Enabled = cause != "feature disabled";
        if (cause == "pipeline unloaded")
            scene.Unload();
        if (cause == "pipeline replaced")
            scene.Load<LumekGrab>();
        if (cause == "light missing")
            character.m_Light = null;
        Assert.Equal(plain, scene.Draw());
        Assert.Empty(scene.Host.Entries);
    }

    [Theory]
    [InlineData("[0, 0]")]
    [InlineData("[1, 1]")]
    public void A_character_does_not_darken_its_sunlit_side(string bias)
    {
        const float tolerance = 0.02f;
        using var scene = new FeatureScene();
        Character();
        scene.Ground.SceneObject.Active = false;
        Color32[] plain = scene.Draw();
        scene.Load<RoleShadowFeature>($$"""
            "_settings": { "renderPassEvent": "BeforeOpaques", "overRenderLayer": ["Avatar"], "shadowmapsize": [2048, 2048],
              "headbias": {{bias}}, "bodybias": {{bias}} }
            """);
        Color32[] shadowed = scene.Draw();

        int[] sunlit = [.. Enumerable.Range(0, plain.Length).Where(i => plain[i].R / 255f > Shadowed * 1.5f)];
        int darkened = sunlit.Count(i => shadowed[i].R < plain[i].R * 0.9f);
        Assert.InRange((float)darkened / sunlit.Length, 0, tolerance);
    }

    [Fact]
    public void A_baked_model_casts_its_own_shadow_too()
    {
        using var scene = new FeatureScene();
        UniqueShadowController character = Character();
        foreach (string part in new[] { "Body", "Head" })
            character.Transform.Find(part)!.SceneObject.Get<DrawnMesh>()!.SharedMaterial = new(Shader.Find("Stage/BakedSkin")!);
        scene.Load<RoleShadowFeature>(Fields);
        scene.Draw();
        scene.AssertGround(Shadowed, 1.5f, 0);
    }

    [Fact]
    public void The_body_pass_alone_becomes_the_first_cascade()
    {
        using var scene = new FeatureScene();
        var feature = scene.Load<RoleShadowFeature>(Fields.Replace("[128, 128]", "[64, 64]") + """, "UseHeadPass": false """);
        Character();
        scene.Draw();
        Assert.Equal(1, feature._settings.numCascade);
        scene.AssertGround(Shadowed, 1.5f, 0);
        scene.AssertGround(Lit, 3.5f, 0);
    }

    [Fact]
    public void Outside_play_mode_an_empty_map_is_published()
    {
        using var scene = new FeatureScene();
        Pillar(0, 0, "Avatar");
        Color32[] plain = scene.Draw();
        App.IsPlaying = false;
        scene.Load<RoleShadowFeature>(Fields);
        Assert.Equal(plain, scene.Draw());
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void The_camera_is_fitted_to_the_box_in_light_space()
    {
        using var scene = new FeatureScene(drawing: false);
        scene.Sun.Transform.Angles = new(0, 0, 90);
        UniqueShadowController character = Character();
        character.Transform.Find("Head")!.LocalScale = new(2, 1, 0.5f);
        Camera camera = character.shadowCamera!;
        character.Debug = true;
        Assert.True(character.UpdateHead());
        Assert.Equal(1000, camera.Far);

        character.Debug = false;
        character.UpdateHead();
        Assert.Equal([0.5f, 1, 0.001f, 1], new[] { camera.Aspect, camera.HalfHeight, camera.Near, camera.Far }.Select(value => MathF.Round(value, 4)));
        Vector3 farCorner = (camera.Projection * camera.View).Point(new(1, 4, 0.25f));
        Assert.True(Vector3.Distance(Vector3.Abs(farCorner), Vector3.One) < 0.001f);
        Assert.Equal(("UniqueShadowCamera", false), (camera.Name, camera.Enabled));

        character.Transform.Find("Head")!.LocalScale = new(1, 0, 1);
        Assert.False(character.UpdateHead());
    }

    [Fact]
    public void Box_colliders_replace_the_renderers_bounds_and_the_box_shrinks_again()
    {
        using var scene = new FeatureScene(drawing: false);
        UniqueShadowController character = Character();
        DrawnMesh shield = Add("Cube", new(3, 1, 0), Vector3.One);
        shield.SceneObject.Tag = "Body";
        shield.Transform.SetParent(character.Transform, keepWorld: true);
        shield.SceneObject.Add<Shape3D>().Size = new(4, 4, 2);
        character.UpdateRenderer();
        character.UpdateBody();
        Assert.Equal(new(1.5f, 1, 0), character.GetBodyBoundingSphere().AsVector3());

        character.UseBoxCollider = true;
        Assert.Equal(0, Allocations.Of(() => character.UpdateBody()));
        Assert.Equal(new(3, 1, 0, 3), character.GetBodyBoundingSphere());

        shield.CastsShadows = false;
        character.UpdateRendererParams();
        Assert.Equal((false, true), (shield.OwnMaterial!.HasPass("ShadowCaster"), shield.SharedMaterial!.HasPass("ShadowCaster")));
    }

    [Fact]
    public void The_frustum_corners_run_counterclockwise_from_near_to_far()
    {
        using var scene = new FeatureScene(drawing: false);
        var corners = new Vector3[8];
        ShadowUtilties.GetViewFrustum(scene.Camera, scene.Camera.Far, corners);
        Assert.Equal([new(-1, -1, -1), new(1, -1, -1), new(1, 1, -1), new(-1, 1, -1), new(-1, -1, 1), new(1, -1, 1), new(1, 1, 1), new(-1, 1, 1)],
            corners.Select(corner => Vector3.Round((scene.Camera.Projection * scene.Camera.View).Point(corner) * 100) / 100));
    }

    [Theory]
    [InlineData(LightKind.Directional, ShadowKind.Hard, 0, -1)]
    [InlineData(LightKind.Directional, ShadowKind.Soft, 0, -2.5f)]
    [InlineData(LightKind.Directional, ShadowKind.Soft, -1, 0)]
    [InlineData(LightKind.Spot, ShadowKind.Soft, 0, 0)]
    public void The_bias_is_in_texels_and_wider_for_soft_shadows(LightKind kind, ShadowKind shadows, int index, float expected)
    {
        using var scene = new FeatureScene(drawing: false);
        scene.Sun.Shadows = shadows;
        var light = new VisibleLight { Light = scene.Sun, Kind = kind };
        Vector4 bias = RoleShadowFeature.GetShadowBias(light, index, supportsSoftShadows: true, 10, new(4, 8), Matrix4.Identity, 8);
        Assert.Equal(new(expected, 2 * expected, 0, 0), bias);
    }
}
