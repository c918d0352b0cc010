using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using SceneOrnament;
using static Client.Tests.Rendering.Ornaments.OrnamentMap;

namespace Client.Tests.Rendering.Ornaments;

public sealed class OrnamentDrawingTests
{
    [Fact]
    public void Ornaments_appear_on_the_entity_layer_until_they_are_hidden_or_the_controller_is_gone()
    {
        using var map = new OrnamentMap([At(-12, 0, Red, 4), At(12, 0, Green, 4), At(0, 12, material: 9, 4)], drawing: true);
        var uiCamera = new SceneObject("UI camera").Add<Camera>();
        uiCamera.Shows = LayerSet.Of("UI");
        uiCamera.ClearsColor = false;
        uiCamera.Depth = 1;
        map.Settle();
        Assert.Equal(("red", "green", "none"), (Seen(map, -12, 0), Seen(map, 12, 0), Seen(map, 0, 12)));
        Assert.Equal(2, map.Host.DrawCalls);
        ScreenShotter.SetActualCamera(map.Camera, set: true);
        var snapshot = new SceneObject("snapshot").Add<TextureImage>();
        snapshot.SceneObject.Add<ScreenShotter>().CaptureScreen();
        Assert.True(snapshot.Texture!.Sample(0.2f, 0.5f).R > 0.2f);

        map.Camera.Shows = LayerSet.Of("Entity");
        map.Controller.AddOccluders([new(new(12, 0, 0), new(1))]);
        map.Settle();
        Assert.Equal(("red", "none"), (Seen(map, -12, 0), Seen(map, 12, 0)));

        EngineObject.Destroy(map.Controller);
        map.Host.Step(frames: 2);
        Assert.Equal("none", Seen(map, -12, 0));
    }

    [Fact]
    public void Matrices_are_uploaded_once_per_flip_and_a_still_frame_allocates_nothing()
    {
        const int count = 3000;
        using var map = new OrnamentMap([.. Enumerable.Repeat(At(12, 0), count - 1), At(15, 12, size: 2)], drawing: true);
        map.Host.Resize(32, 32);
        map.Settle();
        Assert.Equal("red", Seen(map, 15, 12));
        Assert.Equal((count, 1), (map.Host.UploadedMatrices, map.Host.DrawCalls));

        // Both buffers are reused from here on, so each flip must replace what the GPU holds for the same list.
        for (uint removed = 1; removed <= 3; removed++)
        {
            long before = map.Host.UploadedMatrices;
            map.Near.RemoveNode(count - removed);
            map.Settle();
            map.Host.Step(frames: 2);
            Assert.Equal(count - removed, map.Host.UploadedMatrices - before);
            Assert.Equal("none", Seen(map, 15, 12));
        }

        Assert.Equal(0, Allocations.Of(() => map.Host.Step(), times: 3, warmUp: 3));
    }

    [Fact]
    public void ForceUpdateOnce_draws_in_the_same_frame_and_only_in_that_one()
    {
        using var map = new OrnamentMap([At(200, 0, Red, 4)], drawing: true);
        map.Camera.Shows = LayerSet.Of("Entity");
        map.Settle();
        map.Controller.Enabled = false;
        map.MoveTo(200, 20, 0);
        map.Controller.ForceUpdateOnce();
        map.Host.Step();
        Assert.Equal("red", Seen(map, 200, 0));
        map.Host.Step();
        Assert.Equal("none", Seen(map, 200, 0));
    }

    [Fact]
    public void Forced_updates_in_every_frame_reuse_their_memory()
    {
        const int ornaments = 3000, matrixBytes = 64;
        using var map = new OrnamentMap([.. Enumerable.Repeat(At(0, 0), ornaments)], drawing: true);
        map.Host.Resize(32, 32);
        map.Settle();
        long bytes = Allocations.Of(Update, times: 10, warmUp: 10);
        Assert.InRange(bytes, 0, ornaments * matrixBytes / 10);

        void Update()
        {
            map.Controller.ForceUpdateOnce();
            map.Host.Step();
        }
    }

    [Fact]
    public void Mirrored_ornaments_show_their_outside()
    {
        OrnamentIndividualityData plain = At(-12, 0, size: 4), mirrored = At(12, 0, size: 4);
        mirrored.scale = new(-4, 4, 4);
        using var map = new OrnamentMap([plain, mirrored], drawing: true);
        new SceneObject("Sun").Add<Light>().Transform.Angles = new(90, 0, 0);
        map.Settle();
        Assert.Equal(map.ColorAt(-12, 0), map.ColorAt(12, 0));
    }

    [Fact]
    public void Ornaments_receive_no_shadows()
    {
        using var map = new OrnamentMap([At(-12, 0, Red, 4)], drawing: true);
        new SceneObject("Sun").Add<Light>().Transform.Angles = new(90, 0, 0);
        var plain = new SceneObject("Cube").Add<DrawnMesh>();
        plain.Mesh = (Mesh)map.Resources.ListRes[0]!;
        plain.SharedMaterial = (Material)map.Resources.ListRes[1]!;
        plain.Transform.LocalScale = new(4);
        map.Settle();
        Color lit = map.ColorAt(0, 0);

        // A character's shadow map at depth 0 shades everything that it covers.
        var shadowMap = new Texture(1, 1, PixelFormat.Depth24);
        shadowMap.Write([default]);
        Shader.SetGlobal(Shader.Property("_UniqueMainLightShadowMap"), shadowMap);
        Shader.SetGlobal(Shader.Property("_WorldToUniqueShadowMatrices"), [Matrix4.Place(default, Quaternion.Identity, new(0.01f))]);
        Shader.SetGlobal(Shader.Property("_OffsetMatrices"), [Matrix4.Identity]);
        Shader.SetGlobal(Shader.Property("_UniqueShadowParams"), new Vector4(1, 0, 0, 0));
        map.Host.Step();
        Assert.True(map.ColorAt(0, 0).R < lit.R / 2);
        Assert.Equal(lit, map.ColorAt(-12, 0));
    }

    private static string Seen(OrnamentMap map, float x, float z) => map.ColorAt(x, z) switch
    {
        { R: > 0.2f } => "red",
        { G: > 0.2f } => "green",
        _ => "none",
    };
}
