using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;

namespace Engine.Tests.Rendering;

public sealed class CameraTests
{
    private static readonly Color32 red = new(255, 0, 0), green = new(0, 255, 0), blue = new(0, 0, 255), black = new(0, 0, 0);

    [Fact]
    public void What_is_transparent_goes_by_order_then_queue_then_from_far_to_near()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        Look();
        Square(red, x: -2, z: 1, order: 1);
        Square(green, x: -1.5f, z: 0);
        Square(red, x: 0, z: 0, queue: 3100);
        Square(green, x: 0.5f, z: -1);
        Square(red, x: 2, z: 0);
        Square(green, x: 2.5f, z: 1);
        host.Step();
        Texture picture = host.Picture();
        Assert.Equal([red, green, black, red, green, black, red, green], Colors(picture, -1.75f, -1.25f, -0.75f, 0.25f, 0.75f, 1.25f, 2.25f, 2.75f));
        Assert.Equal(6, host.DrawCalls);
    }

    [Fact]
    public void What_is_opaque_hides_what_is_behind_and_takes_no_heed_of_order()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        Look();
        Square(red, x: 0, z: 0, order: 5, queue: 2000).SharedMaterial = Plain(red);
        Square(green, x: 0, z: -1, queue: 2000).SharedMaterial = Plain(green);
        Square(blue, x: 0, z: 1, order: 9);
        host.Step();
        Assert.Equal([green], Colors(host.Picture(), 0));

        Material Plain(Color32 color)
        {
            // Bright enough to be full without any light.
            var material = new Material(Shader.Find("Stage/Lit")!);
            material.Set("_FlagColor", new Color(color.R, color.G, color.B, 1));
            return material;
        }
    }

    [Fact]
    public void A_camera_shows_its_layers_in_its_target_and_only_on_request_when_off()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        Camera camera = Look();
        camera.Target = new TargetTexture(30, 20);
        Assert.Equal(1.5f, camera.Aspect);
        Renderer shown = Square(red, x: -1, z: 0), hidden = Square(green, x: 1, z: 0), outside = Square(blue, x: 9, z: 0);
        hidden.SceneObject.Layer = Layers.Number("UIHide");
        host.Step();
        Assert.Equal([red, black], Colors(camera.Target, -1, 1));
        Assert.Equal([black, black], Colors(host.Picture(), -1, 1));
        Assert.Equal((true, false, false), (shown.IsVisible, hidden.IsVisible, outside.IsVisible));

        camera.Enabled = false;
        hidden.SceneObject.Layer = 0;
        host.Step(frames: 2);
        Assert.Equal([red, black], Colors(camera.Target, -1, 1));
        Assert.False(shown.IsVisible);
        camera.Render();
        Assert.Equal([red, green], Colors(camera.Target, -1, 1));
    }

    [Fact]
    public void Cameras_draw_by_depth_and_may_keep_what_is_there()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        Camera above = Look(), below = Look();
        (above.Depth, above.ClearsColor) = (1, false);
        below.Background = new(0, 0, 1);
        below.Shows = default;
        Square(red, x: 0, z: 0);
        host.Step();
        Assert.Equal([blue, red, blue], Colors(host.Picture(), -2, 0, 2));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_ray_leads_through_the_point_that_the_picture_shows(bool orthographic)
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 });
        Camera camera = Look();
        camera.Orthographic = orthographic;
        camera.Transform.Position = new(3, -2, 5);
        camera.Transform.Angles = new(20, 130, 0);
        Ray ray = camera.PointRay(new(0.25f, 0.9f));
        Assert.Equal(1, ray.Direction.Length(), 5);
        Vector3 seen = (camera.Projection * camera.View).Point(ray.At(12));
        Assert.Equal((-0.5f, 0.8f), (MathF.Round(seen.X, 4), MathF.Round(seen.Y, 4)));
        Assert.InRange(seen.Z, -1, 1);
        Assert.True(camera.View.Point(ray.At(12)).Z < 0);
    }

    [Fact]
    public void The_main_camera_is_the_first_enabled_one_with_the_tag()
    {
        using var host = new HeadlessHost();
        Assert.Null(Camera.Main);
        Camera first = Look(), second = Look();
        first.SceneObject.Tag = second.SceneObject.Tag = "MainCamera";
        Assert.Same(first, Camera.Main);
        first.Enabled = false;
        Assert.Same(second, Camera.Main);
    }

    [Fact]
    public void A_mesh_is_lit_from_where_the_light_comes_also_when_mirrored()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        Look();
        new SceneObject("sun").Add<Light>().Transform.Angles = new(90, 0, 0);
        foreach (float scale in new[] { 1f, -1f })
        {
            var cube = new SceneObject("cube").Add<DrawnMesh>();
            cube.Mesh = BuiltIn.Load<Mesh>("Cube");
            cube.SharedMaterial = new Material(Shader.Find("Stage/Lit")!);
            cube.Transform.LocalScale = new(scale, 1, 1);
            cube.Transform.Position = new(scale, 0, 0);
            cube.Transform.Angles = new(-45, 0, 0);
        }

        host.Step();
        foreach (float x in new[] { -1f, 1f })
        {
            Color above = At(host.Picture(), x, 0.3f), below = At(host.Picture(), x, -0.3f);
            Assert.True(above.R > 0.9f && below.R is > 0.2f and < 0.5f, $"{above} {below}");
        }
    }

    [Fact]
    public void A_quiet_picture_allocates_nothing()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        Look();
        new SceneObject("sun").Add<Light>();
        for (int i = 0; i < 50; i++)
            Square(red, x: i % 6 - 3, z: i);
        for (int i = 0; i < 50; i++)
        {
            var cube = new SceneObject("cube").Add<DrawnMesh>();
            (cube.Mesh, cube.SharedMaterial) = (BuiltIn.Load<Mesh>("Cube"), new Material(Shader.Find("Stage/Lit")!));
            var block = new PropertyBlock();
            block.Set("_Color", Color.White);
            cube.WriteBlock(block);
        }

        host.Step(frames: 3);
        long before = GC.GetAllocatedBytesForCurrentThread();
        host.Step(frames: 10);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(100, host.DrawCalls);
    }

    /// <summary>One unit is ten pixels, and the centre is the origin.</summary>
    private static Camera Look()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.Orthographic, camera.HalfHeight) = (true, 1);
        camera.Transform.Position = new(0, 0, -10);
        return camera;
    }

    private static DrawnSprite Square(Color32 color, float x, float z, int order = 0, int queue = 3000)
    {
        var sprite = new SceneObject("square").Add<DrawnSprite>();
        sprite.Sprite = new Sprite(Texture.White, new(0, 0, 1, 1), new(0.5f, 0.5f), pixelsPerUnit: 1);
        (sprite.Color, sprite.Order) = (color, order);
        sprite.Transform.Position = new(x, 0, z);
        if (queue != 3000)
            sprite.SharedMaterial = new Material(Shader.Find("UI/Unlit/Transparent")!) { Queue = queue };
        return sprite;
    }

    private static Color32[] Colors(Texture picture, params float[] places) => Array.ConvertAll(places, x => At(picture, x, 0).To32());

    private static Color At(Texture picture, float x, float y) => picture.Sample(0.5f + x * 10 / picture.Width, 0.5f + y * 10 / picture.Height);
}
