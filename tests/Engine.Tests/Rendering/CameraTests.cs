using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Tests.Graphics;
using Engine.Ui;

namespace Engine.Tests.Rendering;

public sealed class CameraTests
{
    private static readonly Color32 red = new(255, 0, 0), green = new(0, 255, 0), blue = new(0, 0, 255), black = new(0, 0, 0), white = new(255, 255, 255);

    [Fact]
    public void Transparent_objects_sort_by_order_then_queue_then_back_to_front()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        Square(red, x: -2, z: 1, order: 1);
        Square(green, x: -1.5f, z: 0);
        Square(red, x: 0, z: 0, queue: 3100);
        Square(green, x: 0.5f, z: -1);
        Square(red, x: 2, z: 0);
        Square(green, x: 2.5f, z: 1);
        host.Step();
        Texture image = host.Picture();
        Assert.Equal([red, green, black, red, green, black, red, green], Colors(image, -1.75f, -1.25f, -0.75f, 0.25f, 0.75f, 1.25f, 2.25f, 2.75f));
        Assert.Equal(6, host.DrawCalls);
    }

    [Fact]
    public void A_blended_material_without_a_queue_is_drawn_after_the_opaque_objects_behind_it()
    {
        using var host = new HeadlessHost(new() { Width = 1, Height = 1 }, drawing: true);
        AddCamera();
        // A cutout, too: it keeps its shape while it fades.
        AddQuad("""{ "shader": "Stage/Lit", "blended": true, "keywords": ["_ALPHATEST_ON"], "values": { "_Color": [1, 0, 0, 0.4] } }""", z: 0);
        AddQuad("""{ "shader": "Stage/Lit", "values": { "_Color": [0, 1, 0, 1] } }""", z: 1);
        host.Step();
        Assert.True(host.Picture().Read()[0] is { R: > 0, G: > 0 });
    }

    [Theory]
    [InlineData("true", 128)]
    [InlineData("false", 255)]
    public void Only_a_blended_surface_leaves_its_alpha_in_the_picture(string blended, byte alpha)
    {
        using var host = new HeadlessHost(new() { Width = 1, Height = 1 }, drawing: true);
        AddCamera().Background = default;
        AddQuad($$"""{ "shader": "Stage/Lit", "blended": {{blended}}, "values": { "_Color": [1, 0, 0, 0.5] } }""", z: 0);
        host.Step();
        Assert.Equal(alpha, host.Picture().Read()[0].A);
    }

    [Fact]
    public void Canvases_and_sprites_are_sorted_together()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        Camera camera = AddCamera();
        UiRectangle low = Panel(300, red, x: -10), high = Panel(310, blue, x: 10);
        DrawnSprite sprite = Square(green, x: 0, z: -5, order: 301);
        sprite.Transform.SetParent(low.Transform, keepWorld: true);
        host.Step();
        Assert.Equal([red, green, blue, blue], Colors(host.Picture(), -1.5f, -0.4f, 0.4f, 1.5f));

        UiRectangle Panel(int order, Color32 color, float x)
        {
            var canvas = new SceneObject("canvas").Add<Canvas>();
            canvas.Order = order;
            canvas.Camera = camera;
            canvas.Distance = 5;
            var panel = new SceneObject("panel", canvas.Transform).Add<TextureImage>();
            panel.Color = color;
            panel.Rectangle.SizeDifference = new(20, 20);
            panel.Rectangle.AnchoredPosition = new(x, 0);
            return panel.Rectangle;
        }
    }

    [Fact]
    public void Opaque_objects_occlude_by_depth_regardless_of_order()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        Square(red, x: 0, z: 0, order: 5, queue: 2000).SharedMaterial = Plain(red);
        Square(green, x: 0, z: -1, queue: 2000).SharedMaterial = Plain(green);
        Square(blue, x: 0, z: 1, order: 9);
        // What lies on a surface is seen.
        Square(red, x: 2, z: 0, queue: 2000).SharedMaterial = Plain(red);
        Square(blue, x: 2, z: 0);
        host.Step();
        Assert.Equal([green, blue], Colors(host.Picture(), 0, 2));

        Material Plain(Color32 color)
        {
            // Overbright, so that ambient light alone saturates the colour.
            var material = new Material(Shader.Find("Stage/Lit")!);
            material.Set("_FlagColor", new Color(color.R, color.G, color.B, 1));
            return material;
        }
    }

    [Fact]
    public void A_camera_draws_its_layers_into_its_target_and_only_on_request_when_disabled()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        Camera camera = AddCamera();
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
    public void Objects_without_a_camera_give_one_warning_and_a_UI_gives_none()
    {
        const int frames = 700;
        using var host = new HeadlessHost(new() { Width = 8, Height = 8 }, drawing: true);
        new SceneObject("image", new SceneObject("canvas").Add<Canvas>().Transform).Add<TextureImage>();
        host.Step(frames: frames);
        Assert.Equal(white, host.Picture().Sample(0.5f, 0.5f).To32());
        Assert.Empty(host.Entries);
        Square(red, x: 0, z: 0);
        host.Step(frames: frames);
        Assert.Equal("The scene's objects can't be seen, because no camera is enabled: add a Camera to an object.", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Cameras_draw_in_depth_order_and_can_skip_the_colour_clear()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        Camera above = AddCamera(), below = AddCamera();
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
    public void A_viewport_ray_projects_back_to_its_viewport_point(bool orthographic)
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 });
        Camera camera = AddCamera();
        camera.Orthographic = orthographic;
        camera.Transform.Position = new(3, -2, 5);
        camera.Transform.Angles = new(20, 130, 0);
        Ray ray = camera.PointRay(new(0.25f, 0.9f));
        Assert.Equal(1, ray.Direction.Length(), 5);
        Vector3 seen = (camera.Projection * camera.View).Point(ray.At(12));
        Assert.Equal((-0.5f, 0.8f), (MathF.Round(seen.X, 4), MathF.Round(seen.Y, 4)));
        Assert.InRange(seen.Z, -1, 1);
        Assert.True(camera.View.Point(ray.At(12)).Z < 0);
        Vector3 place = camera.ToScreen(ray.At(12));
        Assert.Equal((15, 18), (MathF.Round(place.X, 3), MathF.Round(place.Y, 3)));
        Assert.True(place.Z > 0 && camera.ToScreen(ray.At(-12)).Z < 0);
    }

    [Fact]
    public void The_main_camera_is_the_first_enabled_one_with_the_tag()
    {
        using var host = new HeadlessHost();
        Assert.Null(Camera.Main);
        Camera first = AddCamera(), second = AddCamera();
        first.SceneObject.Tag = second.SceneObject.Tag = "MainCamera";
        Assert.Same(first, Camera.Main);
        first.Enabled = false;
        Assert.Same(second, Camera.Main);
    }

    [Fact]
    public void A_mesh_is_lit_on_the_side_facing_the_light_even_when_mirrored()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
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
    public void A_stretched_mesh_is_lit_like_one_modelled_in_that_shape()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        new SceneObject("sun").Add<Light>().Transform.Angles = new(45, 30, 0);
        Mesh sphere = BuiltIn.Load<Mesh>("Sphere")!;
        Vector3 shape = new(3, 1, -0.5f);
        var modelled = new Mesh
        {
            Positions = [.. sphere.Positions.Select(point => point * shape)],
            Normals = [.. sphere.Normals.Select(normal => Vector3.Normalize(normal / shape))],
            Triangles = [.. Enumerable.Reverse(sphere.Triangles)],
        };
        var drawn = new SceneObject("sphere").Add<DrawnMesh>();
        drawn.SharedMaterial = new(Shader.Find("Stage/Lit")!);
        (drawn.Mesh, drawn.Transform.LocalScale) = (sphere, shape);
        float[] stretched = Lights();
        (drawn.Mesh, drawn.Transform.LocalScale) = (modelled, Vector3.One);
        Assert.Equal(Lights(), stretched, static (a, b) => MathF.Abs(a - b) < 0.02f);

        float[] Lights()
        {
            host.Step();
            return [.. new[] { -1.2f, -0.6f, 0, 0.6f, 1.2f }.SelectMany(x => new[] { At(host.Picture(), x, -0.2f).R, At(host.Picture(), x, 0.2f).R })];
        }
    }

    [Fact]
    public void A_skin_on_mirrored_bones_shows_its_outside_whatever_its_own_scale()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        Mesh quad = EngineObject.Clone(BuiltIn.Load<Mesh>("Quad")!);
        quad.Skin = MeshSkin.Bind(quad.Positions, [.. Enumerable.Repeat(new BoneWeights(0, 0, 0, 0, new(1, 0, 0, 0)), 4)], [Matrix4.Identity]);
        foreach (float x in new[] { -1f, 1 })
        {
            var skin = new SceneObject("skin").Add<DrawnSkin>();
            (skin.Mesh, skin.SharedMaterial, skin.RootBone) = (quad, new(Shader.Find("Stage/Lit")!), new SceneObject("bone").Transform);
            skin.RootBone.Position = new(x, 0, 0);
            skin.RootBone.LocalScale = new(x, 1, 1);
            skin.Transform.LocalScale = new(-x, 1, 1);
        }

        host.Step();
        Assert.DoesNotContain(black, Colors(host.Picture(), -1, 1));
    }

    [Fact]
    public void Light_reaches_every_layer()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera().Shows = LayerSet.Of("Avatar");
        new SceneObject("sun").Add<Light>();
        var quad = new SceneObject("quad") { Layer = Layers.Number("Avatar") }.Add<DrawnMesh>();
        (quad.Mesh, quad.SharedMaterial) = (BuiltIn.Load<Mesh>("Quad"), new Material(Shader.Find("Stage/Lit")!));
        host.Step();
        Assert.Equal([white], Colors(host.Picture(), 0));
    }

    [Fact]
    public void Lamps_behind_the_camera_leave_the_places_to_those_ahead()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        var quad = new SceneObject("quad").Add<DrawnMesh>();
        (quad.Mesh, quad.SharedMaterial) = (BuiltIn.Load<Mesh>("Quad"), new Material(Shader.Find("Stage/Lit")!));
        var lamps = new Light[9];
        for (int i = 0; i < 9; i++)
        {
            lamps[i] = new SceneObject("lamp").Add<Light>();
            (lamps[i].Kind, lamps[i].Range) = (LightKind.Point, 5);
            lamps[i].Transform.Position = new(0, 0, i == 0 ? -1 : -16);
        }

        host.Step();
        Assert.Equal([white], Colors(host.Picture(), 0));

        // A fire that has died down.
        lamps[0].Range = 0;
        host.Step();
        Assert.Equal([new(89, 89, 89)], Colors(host.Picture(), 0));
    }

    [Fact]
    public void Changing_OwnMaterial_affects_only_that_renderer()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        DrawnSprite plain = Square(white, x: -1, z: 0), tinted = Square(white, x: 1, z: 0);
        tinted.OwnMaterial!.Set("_Color", new Color(1, 0, 0));
        host.Step();
        Assert.Equal([white, red], Colors(host.Picture(), -1, 1));
        Assert.Null(plain.SharedMaterial);
        Assert.Null(new SceneObject("nothing").Add<DrawnMesh>().OwnMaterial);
    }

    [Fact]
    public void Renderers_that_differ_only_in_per_instance_properties_share_a_draw_call()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        Content.Open([.. Content.Filling("Each", "", "result = vec4(_Red, _Tint.yz, 1);",
            """, "properties": { "_Red": 1, "_Tint": [0, 0, 0, 0] }, "perInstance": ["_Red", "_Tint"]""")]);
        var material = new Material(Shader.Find("Each")!);
        material.Set("_Red", 0);
        var block = new PropertyBlock();
        List<DrawnMesh> quads = [];
        for (int i = 0; i < 4; i++)
        {
            var quad = new SceneObject("quad").Add<DrawnMesh>();
            (quad.Mesh, quad.SharedMaterial) = (BuiltIn.Load<Mesh>("Quad"), material);
            quad.Transform.Position = new(i * 1.2f - 2, 0, 0);
            block.Clear();
            block.Set("_Red", i == 0 ? 1f : 0);
            if (i == 1)
                block.Set("_Tint", new Color(0, 1, 0));
            if (i < 2)
                quad.WriteBlock(block);
            quads.Add(quad);
        }

        quads[3].Transform.LocalScale = new(-1, 1, 1);
        host.Step();
        Assert.Equal([red, green, black, black], Colors(host.Picture(), -2, -0.8f, 0.4f, 1.6f));
        Assert.Equal(2, host.DrawCalls);
        material.Set("_Tint", new Color(0, 0, 1));
        block.Clear();
        block.Set("_Other", 1);
        quads[2].WriteBlock(block);
        host.Step();
        Assert.Equal([new(255, 0, 255), green, blue, blue], Colors(host.Picture(), -2, -0.8f, 0.4f, 1.6f));
        Assert.Equal(3, host.DrawCalls);
    }

    [Fact]
    public void Mirrored_meshes_among_others_take_one_draw_call_more()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        Material material = new(Shader.Find("Stage/Lit")!);
        for (int i = 0; i < 20; i++)
        {
            var cube = new SceneObject("cube").Add<DrawnMesh>();
            (cube.Mesh, cube.SharedMaterial) = (BuiltIn.Load<Mesh>("Cube"), material);
            cube.Transform.Position = new(0, 0, i);
            cube.Transform.LocalScale = new(i % 2 * 2 - 1, 1, 1);
        }

        host.Step();
        Assert.Equal(2, host.DrawCalls);
    }

    [Fact]
    public void A_skinned_mesh_and_its_bounds_follow_the_bones()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        Transform root = new SceneObject("root").Transform, arm = new SceneObject("arm", root).Transform;
        var mesh = new Mesh
        {
            Positions = [new(-0.5f, -0.5f, 0), new(-0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, -0.5f, 0)],
            Triangles = [0, 1, 2, 0, 2, 3],
        };
        // The right half is bound to the arm, which is bone 1.
        BoneWeights left = new(0, 0, 0, 0, new(1, 0, 0, 0)), right = new(0, 1, 0, 0, new(0, 1, 0, 0));
        mesh.Skin = MeshSkin.Bind(mesh.Positions, [left, left, right, right], [Matrix4.Identity, Matrix4.Identity]);
        var skin = new SceneObject("skin").Add<DrawnSkin>();
        skin.Mesh = mesh;
        skin.SharedMaterial = new Material(Shader.Find("UI/Default")!);
        skin.RootBone = root;
        skin.Bones = [null, arm];
        host.Step();
        Assert.Equal([white, black], Colors(host.Picture(), 0.3f, 1));
        arm.LocalPosition = new(1, 0, 0);
        root.LocalPosition = new(-1, 0, 0);
        host.Step();
        Assert.Equal([white, white, black], Colors(host.Picture(), -1.3f, 0.3f, 1));
        Assert.Equal((-1.5f, 0.5f), (skin.Bounds.Min.X, skin.Bounds.Max.X));
    }

    [Fact]
    public void A_line_faces_the_camera()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddTopDownCamera();
        var line = new SceneObject("line").Add<DrawnLine>();
        line.Points = [new(-2, 0, 0), new(2, 0, 0)];
        line.StartColor = Color.White;
        line.EndColor = Color.White;
        host.Step();
        Assert.Equal([black, white, white, black], Colors(host.Picture(), -2.3f, -1.7f, 1.7f, 2.3f));

        // By their centres, a beam's glow and core are sorted.
        line.Points = [default, new(0.1f, 1.3f, 3.7f)];
        Vector3 center = line.Bounds.Center;
        line.Width = 0.15f;
        Assert.Equal(center, line.Bounds.Center);
    }

    [Fact]
    public void A_trail_faces_the_camera_expires_and_can_be_cleared()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddTopDownCamera();
        var trail = new SceneObject("trail").Add<DrawnTrail>();
        trail.Seconds = 1;
        for (int i = 0; i <= 4; i++)
        {
            trail.Transform.Position = new(i - 2, 0, 0);
            host.Step(0.25f);
        }

        Assert.Equal([black, white, white, black], Colors(host.Picture(), -2.3f, -1.7f, 1.7f, 2.3f));
        host.Step(0.5f);
        Assert.Equal([black, white, black], Colors(host.Picture(), -1.3f, 1.7f, 2.3f));
        trail.Clear();
        host.Step(0.25f);
        Assert.Equal([black], Colors(host.Picture(), 1.7f));
    }

    [Fact]
    public void Baked_poses_come_from_a_texture_for_each_instance()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
        // Two frames of one bone: at rest, and moved by 1 to the right. A frame has the real and the dual part.
        Half[] texels = [.. new float[] { 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1, 0.5f, 0, 0, 0 }.Select(number => (Half)number)];
        var poses = Content.Open(("poses.bytes", System.Runtime.InteropServices.MemoryMarshal.AsBytes<Half>(texels).ToArray()),
            ("poses.texture", """{ "texels": "@poses.bytes", "width": 2, "height": 2, "format": "Rgba16Float", "filter": "Point" }"""))
            .Load<Texture>("poses.texture");
        var material = new Material(Shader.Find("Stage/BakedSkin")!);
        material.Set("_SkinningTex", poses);
        Mesh mesh = EngineObject.Clone(BuiltIn.Load<Mesh>("Quad")!);
        mesh.Skin = MeshSkin.Bind(mesh.Positions, [.. Enumerable.Repeat(new BoneWeights(0, 0, 0, 0, new(1, 0, 0, 0)), 4)], [Matrix4.Identity]);
        var block = new PropertyBlock();
        foreach (float frame in new[] { 0f, 2 })
        {
            var drawn = new SceneObject("o").Add<DrawnMesh>();
            (drawn.Mesh, drawn.SharedMaterial) = (mesh, material);
            block.Set("_CurFramIndex", frame);
            drawn.WriteBlock(block);
            drawn.Transform.Position = new(frame - 2, 0, 0);
        }

        host.Step();
        Texture image = host.Picture();
        Assert.Empty(host.Entries);
        Assert.Equal([true, false, false, true, false], new[] { -2f, -1, 0, 1, 2 }.Select(x => At(image, x, 0).R > 0.2f));
        Assert.Equal(1, host.DrawCalls);
        Assert.Equal(0, Allocations.Of(() => host.Step(), times: 10, warmUp: 10));
    }

    [Fact]
    public void Rendering_a_static_scene_allocates_nothing()
    {
        using var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        AddCamera();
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

        Assert.Equal(0, Allocations.Of(() => host.Step(), times: 10, warmUp: 3));
        Assert.Equal(100, host.DrawCalls);
    }

    /// <summary>Adds an orthographic camera centred on the origin, with ten pixels per unit.</summary>
    private static Camera AddCamera()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.Orthographic, camera.HalfHeight) = (true, 1);
        camera.Transform.Position = new(0, 0, -10);
        return camera;
    }

    private static void AddTopDownCamera()
    {
        Transform camera = AddCamera().Transform;
        camera.Position = new(0, 10, 0);
        camera.Angles = new(90, 0, 0);
    }

    private static void AddQuad(string material, float z)
    {
        var quad = new SceneObject("quad").Add<DrawnMesh>();
        quad.Mesh = BuiltIn.Load<Mesh>("Quad");
        quad.SharedMaterial = Content.Open(("a.material", material)).Load<Material>("a.material");
        (quad.Transform.Position, quad.Transform.LocalScale) = (new(0, 0, z), new(5));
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

    private static Color32[] Colors(Texture image, params float[] positions) => Array.ConvertAll(positions, x => At(image, x, 0).To32());

    private static Color At(Texture image, float x, float y) => image.Sample(0.5f + x * 10 / image.Width, 0.5f + y * 10 / image.Height);
}
