using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;

namespace Client.Tests.Rendering.Terrain;

public sealed class TerrainMaterialLODTests
{
    private const string Keyword = "_TEXTUREENABLED_ON";

    [Theory]
    [InlineData(40, 0, 0, 0, true)]
    [InlineData(75, 0, 0, 0.25f, true)]
    [InlineData(200, 0, 0, 1, true)]
    [InlineData(275, 0, 1, 0.25f, true)]
    [InlineData(400, 1, 1, 1, false)]
    [InlineData(500, 1, 2, 0, false)]
    [InlineData(600, 2, 2, 0, false)]
    public void The_first_frame_writes_levels_blend_and_keyword_for_the_camera_height(float height, int low, int high, float blend, bool isTextured)
    {
        using var host = new HeadlessHost();
        TerrainMaterialLOD terrain = AddTerrain(height);
        terrain.m_Renderer!.SharedMaterial!.SetKeyword(Keyword, !isTextured);
        Material shared = terrain.m_Renderer.SharedMaterial;
        host.Step();

        Material own = terrain.m_Renderer.OwnMaterial!;
        Assert.Equal(new Vector4(10 + low, 20 + low, 10 + high, 20 + high), own.GetVector("_Tiling"));
        Assert.Equal((blend, isTextured, !isTextured), (own.GetFloat("_LerpValue"), terrain.IsTextureEnabled(), shared.HasKeyword(Keyword)));
        terrain.GetDebugInfo(out int reportedLow, out int reportedHigh, out float reportedBlend, out Camera? camera);
        Assert.Equal((low, high, blend, Camera.Main), (reportedLow, reportedHigh, reportedBlend, camera));
    }

    [Fact]
    public void Unchanged_values_are_written_only_when_forced()
    {
        using var host = new HeadlessHost();
        TerrainMaterialLOD terrain = AddTerrain(40);
        host.Step();
        Material own = terrain.m_Renderer!.OwnMaterial!;
        terrain.m_LodSettings[0].tilingA = 99;
        terrain.m_ShowTextureInLod0 = false;
        Assert.Equal(0, Allocations.Of(() => host.Step()));
        Assert.Equal((10, true), (own.GetVector("_Tiling").X, terrain.IsTextureEnabled()));
        terrain.UpdateMaterial(forceUpdate: true);
        Assert.Equal((99, false), (own.GetVector("_Tiling").X, terrain.IsTextureEnabled()));
        terrain.m_Renderer.SharedMaterial = new(Shader.Find("Stage/Terrain")!);
        host.Step();
        Assert.Equal(99, terrain.m_Renderer.OwnMaterial!.GetVector("_Tiling").X);
    }

    [Fact]
    public void Each_missing_part_is_a_warning_per_frame()
    {
        using var host = new HeadlessHost();
        TerrainMaterialLOD terrain = AddTerrain(40);
        Action[] removals =
            [() => terrain.m_Renderer!.SharedMaterials = [], terrain.m_LodSettings.Clear, () => terrain.m_Renderer = null, () => terrain.m_Camera = null];
        foreach (Action remove in removals)
        {
            remove();
            host.Step();
        }

        terrain.EnableTexture(enable: true);
        Assert.False(terrain.IsTextureEnabled());
        string[] problems = ["m_Renderer.material为空", "m_LodSettings数量为0", "m_Renderer为空", "m_Camera为空"];
        Assert.Equal(
            problems.Select(static text => (LogKind.Warning, "TerrainMaterialLOD中: " + text)),
            host.Entries.Select(static entry => (entry.Kind, entry.Text)));
    }

    [Fact]
    public void The_texture_shows_near_the_ground_and_not_from_high_up()
    {
        using var host = new HeadlessHost(new() { Width = 16, Height = 16 }, drawing: true);
        TerrainMaterialLOD terrain = AddTerrain(40);
        var green = new Texture(1, 1);
        green.Write([new(0, 255, 0)]);
        terrain.m_Renderer!.SharedMaterial!.MainTexture = green;
        host.Step();
        Assert.True(host.Picture().Sample(0.5f, 0.5f) is { R: 0, G: > 0.2f });
        terrain.m_Camera!.Transform.Position = new(0, 400, 0);
        host.Step();
        Assert.True(host.Picture().Sample(0.5f, 0.5f) is { R: > 0.2f, G: > 0.2f });
    }

    private static TerrainMaterialLOD AddTerrain(float cameraHeight)
    {
        Transform camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>().Transform;
        camera.Position = new(0, cameraHeight, 0);
        camera.Angles = new(90, 0, 0);
        var ground = new SceneObject("Ground").Add<DrawnMesh>();
        ground.Mesh = BuiltIn.Load<Mesh>("Cube");
        ground.SharedMaterial = new(Shader.Find("Stage/Terrain")!);
        ground.Transform.LocalScale = new(1000, 1, 1000);
        var terrain = ground.SceneObject.Add<TerrainMaterialLOD>();
        terrain.m_Renderer = ground;
        terrain.m_LodSettings =
        [
            new() { tilingA = 10, tilingB = 20, HeightThreshold = 100 },
            new() { tilingA = 11, tilingB = 21, HeightThreshold = 300 },
            new() { tilingA = 12, tilingB = 22, HeightThreshold = 500, TransitionDist = 0 },
        ];
        return terrain;
    }
}
