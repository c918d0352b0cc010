using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using ShadowCache;
using static Client.Tests.Rendering.Features.FeatureScene;

namespace Client.Tests.Rendering.Features;

public sealed class ShadowCacheTests
{
    internal const string Fields = """ "passSettings": { "CamNeedShadow": ["World"], "shadowmapResolutionX": 256, "shadowmapResolutionY": 256 } """;

    private const int StartupFrames = 104;

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Cached_and_moving_casters_both_cast_shadows_until_they_are_switched_off(int uiPipeline)
    {
        using var scene = new FeatureScene();
        scene.UiCamera.PipelineIndex = uiPipeline;
        Pillar(0, 2).RenderingLayers = 8;
        Pillar(0, -2);
        Color32[] plain = scene.Draw();
        var feature = scene.Load<QuonCustomShadowRenderFeature>(Fields);
        ShadowCacheCamera cache = scene.AddShadowCache();

        Color32[] shadowed = scene.Draw();
        scene.AssertGround(Shadowed, 2, 2);
        scene.AssertGround(Shadowed, 2, -2);
        scene.AssertGround(Lit, -2, -2);
        scene.AssertGround(Lit, 2, 0);

        feature.Enabled = false;
        Assert.Equal(plain, scene.Draw());
        feature.Enabled = true;
        scene.Camera.MaxShadowDistance = 0;
        Assert.Equal(plain, scene.Draw());
        scene.Camera.MaxShadowDistance = 150;
        TargetTexture map = cache.cachedShadowMap!;
        cache.Enabled = false;
        Assert.Equal(plain, scene.Draw());
        Assert.True(map == null);

        // The successor draws, even if the old one is disabled after it came, and that one gets no new map.
        cache.Enabled = true;
        scene.AddShadowCache();
        cache.Enabled = false;
        Assert.Equal(shadowed, scene.Draw());
        Assert.Null(cache.cachedShadowMap);
        scene.Camera.Name = "world";
        Assert.Equal(plain, scene.Draw());
        Assert.Empty(scene.Host.Entries);
    }

    [Fact]
    public void A_clean_cache_keeps_static_shadows_while_moving_ones_follow()
    {
        using var scene = new FeatureScene();
        DrawnMesh house = Pillar(0, 2), walker = Pillar(0, -2);
        house.RenderingLayers = 8;
        scene.Load<QuonCustomShadowRenderFeature>(Fields);
        ShadowCacheCamera cache = scene.AddShadowCache();
        scene.Host.Step(frames: StartupFrames + 1);

        house.SceneObject.Active = false;
        walker.Transform.Position = new(-4, 1.5f, -2);
        scene.Draw();
        scene.AssertGround(Shadowed, 2, 2);
        scene.AssertGround(Shadowed, -2, -2);
        scene.AssertGround(Lit, 2, -2);

        cache.SetCameraDirtyTypeToUserDefined();
        scene.Draw();
        scene.AssertGround(Lit, 2, 2);

        // The player chooses coarser shadows.
        house.SceneObject.Active = true;
        scene.Load<QuonCustomShadowRenderFeature>(Fields.Replace("256", "128"));
        scene.Draw();
        scene.AssertGround(Shadowed, 2, 2);
    }

    [Theory]
    [InlineData("feature off")]
    [InlineData("camera off")]
    [InlineData("cache object moved")]
    public void Cached_shadows_stay_in_place_when_the_shadow_camera_moved_without_a_redraw(string cause)
    {
        using var scene = new FeatureScene();
        Pillar(0, 2).RenderingLayers = 8;
        ShadowCacheCamera cache = scene.AddShadowCache();
        scene.Camera.Enabled = false;
        scene.Host.Step(frames: StartupFrames);
        scene.Camera.Enabled = true;
        var feature = scene.Load<QuonCustomShadowRenderFeature>(Fields);
        scene.Host.Step(frames: 5);

        feature.Enabled = cause != "feature off";
        scene.Camera.Enabled = cause != "camera off";
        Transform moved = cause == "cache object moved" ? cache.Transform : scene.Camera.Transform;
        moved.Position += new Vector3(0, 0, 3);
        scene.Host.Step();
        feature.Enabled = true;
        scene.Camera.Enabled = true;
        scene.Draw();
        Assert.False(cache.isDirty);
        scene.AssertGround(Shadowed, 2, 2);
        scene.AssertGround(Lit, 2, 5);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(8)]
    public void With_a_low_sun_the_shadow_of_a_tower_outside_the_view_reaches_into_it(uint renderingLayer)
    {
        const float height = 10;
        using var scene = new FeatureScene();
        scene.Sun.Transform.Forward = new(1, -0.36f, 0);
        Add("Cube", new(-16, height / 2, 0), new(1, height, 1)).RenderingLayers = renderingLayer;
        // A bridge in one piece.
        Add("Cube", new(-190, 3, 2), new(420, 0.5f, 1)).RenderingLayers = renderingLayer;
        scene.Load<QuonCustomShadowRenderFeature>(Fields);
        scene.AddShadowCache().terrainHeight = height + 2;
        scene.Host.Step();
        scene.Draw();
        scene.AssertGround(Shadowed, 0, 0);
        scene.AssertGround(Shadowed, 0, 2);
    }

    [Fact]
    public void Soft_shadows_have_wider_edges_than_hard_ones()
    {
        using var scene = new FeatureScene();
        Pillar(0, 0);
        scene.Load<QuonCustomShadowRenderFeature>(Fields.Replace("256", "128"));
        scene.AddShadowCache();
        scene.Sun.Shadows = ShadowKind.Hard;
        int hard = EdgePixels();
        scene.Sun.Shadows = ShadowKind.Soft;
        Assert.True(EdgePixels() > hard * 1.2f);

        int EdgePixels() => scene.Draw().Count(pixel => pixel.R / 255f > Shadowed + 0.02f && pixel.R / 255f < Lit - 0.02f);
    }

    [Fact]
    public void Without_the_combine_shader_moving_casters_still_cast_shadows()
    {
        using var scene = new FeatureScene(missingShader: "combined-shadow.shader");
        Pillar(0, -2);
        scene.Load<QuonCustomShadowRenderFeature>(Fields);
        scene.AddShadowCache();
        scene.Draw();
        scene.Draw();
        scene.AssertGround(Shadowed, 2, -2);
        Assert.Contains("Quon SRP/Z/CombinedShadowMap", Assert.Single(scene.Host.Entries).Text);
    }

    [Fact]
    public void A_cache_without_camera_or_light_draws_no_shadows_until_it_gets_them()
    {
        using var scene = new FeatureScene();
        Pillar(0, 0).RenderingLayers = 8;
        Color32[] plain = scene.Draw();
        var cache = new SceneObject("Cache").Add<ShadowCacheCamera>();
        scene.Host.Step(frames: 3);
        scene.Load<QuonCustomShadowRenderFeature>(Fields.Replace("256", "1024"));
        Assert.Equal(plain, scene.Draw());
        Assert.Same(scene.Camera, cache.renderCamera);

        QuonCustomShadowRenderFeature.SetMainLight(scene.Sun);
        scene.Draw();
        scene.AssertGround(Shadowed, 2, 0);
        EngineObject.DestroyNow(scene.Sun.SceneObject);
        scene.Draw();
        scene.AssertGround(Shadowed, -2, 0);
        Assert.Equal("Must Assign renderCamera", Assert.Single(scene.Host.Entries).Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_sunlit_back_of_a_double_sided_surface_is_not_in_its_own_shadow(bool isCharacter)
    {
        using var scene = new FeatureScene();
        scene.Sun.Transform.Forward = new(1, -0.5f, 0);
        DrawnMesh cape = Character().Transform.Find("Body")!.SceneObject.Get<DrawnMesh>()!;
        cape.Mesh = BuiltIn.Load<Mesh>("Quad");
        cape.SharedMaterial!.IsDoubleSided = true;
        cape.Transform.Angles = new(-90, 0, 0);
        scene.Draw();
        Color sunlit = scene.At(0, 1, 0);
        scene.AddShadowCache();
        if (isCharacter)
            scene.Load<RoleShadowFeature>(CharacterShadowTests.Fields);
        else
            scene.Load<QuonCustomShadowRenderFeature>(Fields);
        scene.Draw();
        Assert.Equal(sunlit, scene.At(0, 1, 0));
    }

    [Fact]
    public void A_slope_without_normals_is_not_in_its_own_shadow()
    {
        using var scene = new FeatureScene();
        DrawnMesh slope = Add("Quad", new(0, 2, 0), new(6));
        slope.Transform.Forward = new(-0.5f, -1, 0);
        slope.Mesh = new() { Positions = slope.Mesh!.Positions, Triangles = slope.Mesh.Triangles };
        scene.Load<QuonCustomShadowRenderFeature>(Fields);
        scene.AddShadowCache();
        scene.Draw();
        float lit = scene.At(0, 2, 0).R;
        Assert.All(Enumerable.Range(-20, 40), x => Assert.Equal(lit, scene.At(0, 2, 0, pixelsRight: x).R, tolerance: 0.01f));
    }

    [Fact]
    public void Shadows_stay_while_the_camera_tilts_through_the_horizon()
    {
        using var scene = new FeatureScene();
        Pillar(0, 10);
        scene.Load<QuonCustomShadowRenderFeature>(Fields.Replace("256", "1024"));
        scene.AddShadowCache().maxShadowDistance = 100;
        for (float pitch = 24; pitch > 18; pitch -= 0.5f)
        {
            scene.Camera.Transform.Angles = new(pitch, 0, 0);
            scene.Host.Step();
            scene.Draw();
            scene.AssertGround(Shadowed, 2, 10);
        }
    }

    [Fact]
    public void Shadows_stay_while_the_camera_banks()
    {
        using var scene = new FeatureScene();
        Pillar(0, 0);
        scene.Load<QuonCustomShadowRenderFeature>(Fields.Replace("256", "1024"));
        scene.AddShadowCache().maxShadowDistance = 100;
        for (float distance = 5; distance < 25; distance++)
        {
            scene.Camera.Transform.Position = new(2, 10, -distance);
            scene.Camera.Transform.LookAt(new(2, 0, 0));
            scene.Camera.Transform.Angles = scene.Camera.Transform.Angles with { Z = 45 };
            scene.Host.Step();
            scene.Draw();
            scene.AssertGround(Shadowed, 2, 0);
        }
    }

    [Fact]
    public void A_camera_high_above_the_ground_shows_all_shadows()
    {
        using var scene = new FeatureScene();
        scene.Camera.Transform.Position = new(0, 60, 0);
        scene.Camera.Transform.Angles = new(90, 0, 0);
        scene.Load<QuonCustomShadowRenderFeature>(Fields.Replace("256", "1024"));
        scene.AddShadowCache().maxShadowDistance = 20;
        Vector2[] places = [new(-22, -18), new(-22, 18), new(18, -18), new(18, 18)];
        foreach (Vector2 place in places)
            Pillar(place.X, place.Y);
        scene.Draw();
        Assert.All(places, place => scene.AssertGround(Shadowed, place.X + 2, place.Y));
    }

    [Fact]
    public void A_calm_view_is_drawn_at_start_up_and_then_every_51st_frame()
    {
        using var scene = new FeatureScene(drawing: false);
        ShadowCacheCamera cache = scene.AddShadowCache();
        List<DirtyType> types = [];
        List<int> dirtyFrames = [];
        for (int frame = 1; frame <= 210; frame++)
        {
            scene.Host.Step();
            types.Add(cache._cameraDirtyType);
            if (cache.isDirty)
                dirtyFrames.Add(frame);
        }

        Assert.Equal([.. Enumerable.Range(1, StartupFrames), 155, 206], dirtyFrames);
        Assert.Equal([new(DirtyType.InIt, 100), new(DirtyType.LightDirChange, 1), new(DirtyType.FrameDelayInterval, 3), new(DirtyType.None, 106)],
            types.CountBy(type => type));
    }

    [Fact]
    public void Each_change_dirties_the_cache_for_one_frame()
    {
        using var scene = new FeatureScene(drawing: false);
        ShadowCacheCamera cache = scene.AddShadowCache();
        scene.Host.Step(frames: StartupFrames);
        Transform view = scene.Camera.Transform;
        (Action Change, DirtyType Reason)[] changes =
        [
            (() => view.Position += new Vector3(0.1f, 0, 0), DirtyType.None),
            (() => view.Position += new Vector3(5, 0, 0), DirtyType.OutOfBounds),
            (() => scene.Camera.FieldOfView = 25, DirtyType.OutOfBounds),
            (() => scene.Host.Resize(200, 120), DirtyType.CameraViewPortChange),
            (() => scene.Sun.Transform.Angles += new Vector3(0, 1, 0), DirtyType.LightDirChange),
            (() => cache.UpdateShadowCam(new SceneObject("World").Add<Camera>()), DirtyType.None),
        ];
        foreach (var (change, reason) in changes)
        {
            change();
            scene.Host.Step();
            Assert.Equal((reason, reason != DirtyType.None), (cache._cameraDirtyType, cache.isDirty));
            scene.Host.Step();
            Assert.False(cache.isDirty);
        }
    }

    [Fact]
    public void The_debug_switch_turns_the_cache_off()
    {
        using var scene = new FeatureScene(drawing: false);
        scene.Host.Resize(800, 600);
        ShadowCacheCamera cache = scene.AddShadowCache();
        cache.SceneObject.Add<DebugUI>();
        scene.Host.Step(frames: StartupFrames + 1);
        Assert.False(cache.isDirty);

        scene.Host.MoveMouse(new(100, 600 - 115));
        scene.Host.PressMouse();
        scene.Host.Step();
        scene.Host.ReleaseMouse();
        scene.Host.Step(frames: 2);
        Assert.Equal((DirtyType.None, true), (cache._cameraDirtyType, cache.isDirty));
    }

    [Fact]
    public void The_debug_switches_are_two_lines_in_a_small_window()
    {
        const int width = 800, height = 600, textLeft = 120;
        using var scene = new FeatureScene();
        scene.Host.Resize(width, height);
        ShadowCacheCamera cache = scene.AddShadowCache();
        Color32[] plain = scene.Draw();
        cache.SceneObject.Add<DebugUI>();
        scene.Host.Step();
        Color32[] shown = scene.Draw();
        Assert.Equal(2, Enumerable.Range(1, height - 1).Count(y => HasText(y) && !HasText(y - 1)));

        bool HasText(int y) => Enumerable.Range(y * width + textLeft, width - textLeft).Any(i => shown[i] != plain[i]);
    }

    [Fact]
    public void After_any_camera_move_the_shadow_camera_is_finite_and_covers_the_visible_ground()
    {
        using var scene = new FeatureScene(drawing: false);
        ShadowCacheCamera cache = scene.AddShadowCache();
        cache.maxShadowDistance = 100;
        Transform view = scene.Camera.Transform;
        var random = new Random(16);
        float[] oddPitches = [0, 20, -20, -60, -90, 90, float.NaN];
        for (int move = 0; move < 10_000; move++)
        {
            int kind = random.Next(20);
            if (kind == 0)
                view.Position = new(float.NaN);
            else if (kind < 8 && float.IsFinite(view.Position.X))
                view.Position += new Vector3(Between(-0.5f, 0.5f), 0, Between(-0.5f, 0.5f));
            else
                view.Position = new(Between(-500, 500), Between(2, 80), Between(-500, 500));
            if (kind >= 8)
                view.Angles = new(kind < 12 ? oddPitches[random.Next(oddPitches.Length)] : Between(-15, 90), Between(0, 360), kind % 2 * Between(-180, 180));
            scene.Host.Step();

            Matrix4 toShadow = cache.shadowCam!.Projection * cache.shadowCam.View;
            Assert.True(float.IsFinite(toShadow.Point(Vector3.One).LengthSquared()), $"Move {move}");
            Ray ray = scene.Camera.PointRay(new(Between(0.25f, 0.75f), Between(0, 1)));
            if (!ray.Hits(new(Vector3.UnitY, 0), out float distance) || distance > 70)
                continue;
            Vector3 seen = Vector3.Abs(toShadow.Point(ray.At(distance)));
            Assert.True(seen is { X: <= 1, Y: <= 1, Z: <= 1 }, $"Move {move}: {view.Position} at {view.Angles} sees {ray.At(distance)}, which is {seen}");
        }

        // A transform refuses NaN and reports it.
        Assert.DoesNotContain(scene.Host.Entries, entry => !entry.Text.Contains("NaN"));

        float Between(float min, float max) => min + random.NextSingle() * (max - min);
    }

    [Fact]
    public void The_bias_is_in_texels_and_zero_for_an_unknown_light()
    {
        using var scene = new FeatureScene(drawing: false);
        var projection = new Matrix4 { [0, 0] = 0.01f };
        Assert.Equal(new(-0.09765625f, -0.1953125f, 0, 0), RealtimeShadowRenderPass.GetShadowBias(1, 2, 0, [default], projection, 2048));
        Assert.Equal(Vector4.Zero, RealtimeShadowRenderPass.GetShadowBias(1, 1, 1, [default], projection, 2048));
        Assert.Equal((LogKind.Warning, "1 is not a valid light index."), scene.Host.Entries.Select(entry => (entry.Kind, entry.Text)).Single());
    }
}
