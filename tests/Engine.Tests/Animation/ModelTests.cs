using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json.Nodes;
using Engine.Animation;
using Engine.Application;
using Engine.Assets;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Tests.Graphics;
using SharpGLTF.Schema2;

namespace Engine.Tests.Animation;

public sealed class ModelTests
{
    /// <summary>A triangle skinned to two bones, with a clip that turns the child bone 90° about y in one second. On its time line it begins late.</summary>
    private static byte[] Model(Action<ModelRoot>? change = null)
    {
        ModelRoot root = ModelRoot.CreateModel();
        Node body = root.UseScene("scene").CreateNode("Body"), hip = root.UseScene("scene").CreateNode("Hip"), arm = hip.CreateNode("Arm");
        arm.LocalTransform = new SharpGLTF.Transforms.AffineTransform(Vector3.One, Quaternion.Identity, new Vector3(2, 1, 0));
        SharpGLTF.Schema2.Mesh mesh = root.CreateMesh("Skin");
        MeshPrimitive part = mesh.CreatePrimitive();
        part.SetVertexAccessor("POSITION", Data<Vector3>(root, [new(0, 0, 0), new(1, 0, 0), new(0, 1, 0)], DimensionType.VEC3));
        part.SetVertexAccessor("TEXCOORD_0", Data<Vector2>(root, [new(0, 1), new(1, 1), new(0, 0)], DimensionType.VEC2));
        part.SetVertexAccessor("JOINTS_0", Data<ushort>(root, [0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0], DimensionType.VEC4, EncodingType.UNSIGNED_SHORT));
        part.SetVertexAccessor("WEIGHTS_0", Data<Vector4>(root, [Vector4.UnitX, Vector4.UnitX, Vector4.UnitX], DimensionType.VEC4));
        SharpGLTF.Schema2.Skin skin = root.CreateSkin("Bones");
        skin.BindJoints(hip, arm);
        (body.Mesh, body.Skin) = (mesh, skin);
        SharpGLTF.Schema2.Animation turn = root.CreateAnimation("turn");
        turn.CreateRotationChannel(arm,
            new Dictionary<float, Quaternion> { [2] = Quaternion.Identity, [3] = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2) }, linear: true);
        change?.Invoke(root);
        return root.WriteGLB().ToArray();
    }

    /// <summary>The model with its JSON chunk edited, for damage that the writer would refuse.</summary>
    private static byte[] Patched(Action<JsonNode> patch, Action<ModelRoot>? change = null)
    {
        byte[] glb = Model(change);
        int length = BitConverter.ToInt32(glb, 12);
        JsonNode root = JsonNode.Parse(glb.AsSpan(20, length))!;
        patch(root);
        string text = root.ToJsonString();
        byte[] json = Encoding.UTF8.GetBytes(text.PadRight((text.Length + 3) / 4 * 4));
        byte[] chunks = [.. BitConverter.GetBytes(json.Length), .. "JSON"u8, .. json, .. glb[(20 + length)..]];
        return [.. glb[..8], .. BitConverter.GetBytes(12 + chunks.Length), .. chunks];
    }

    private static SceneObject Instantiate(byte[] glb) => EngineObject.Clone(Content.Open(("hero.glb", glb)).Load<SceneObject>("hero.glb")!);

    private static Accessor Data<T>(ModelRoot root, T[] values, DimensionType dimensions, EncodingType encoding = EncodingType.FLOAT) where T : unmanaged
    {
        Accessor accessor = root.CreateAccessor();
        accessor.SetVertexData(root.UseBufferView(MemoryMarshal.AsBytes<T>(values).ToArray(), 0, null, 0, BufferMode.ARRAY_BUFFER),
            0, 3, new SharpGLTF.Memory.AttributeFormat(dimensions, encoding));
        return accessor;
    }

    [Fact]
    public void A_model_loads_as_a_mirrored_template_with_its_mesh_skin_and_clips()
    {
        using var host = new HeadlessHost();
        string path = Folders.Temporary + "/a.bundle";
        Bundle.Write(path, [("Assets/hero.glb", Model()), ("broken.glb", "glTF nonsense"u8.ToArray()),
            ("turn.clip", """{ "clip": "@Assets/hero.glb#turn", "loops": false, "events": [[0.5, "OnTurn", "left"], [1.04, "OnEnd", 1]] }"""u8.ToArray()),
            ("hero.controller", """{ "states": [{ "name": "turn", "clip": "@turn.clip", "speed": 2 }], "default": "turn" }"""u8.ToArray())]);
        Bundle bundle = Bundle.Open(path)!;
        Assert.Null(bundle.Load<SceneObject>("broken.glb"));
        Assert.Single(host.Entries);

        SceneObject hero = EngineObject.Clone(bundle.Load<SceneObject>("hero.glb")!);
        Transform arm = hero.Transform.Find("Hip/Arm")!;
        Assert.Equal(new Vector3(-2, 1, 0), arm.LocalPosition);
        DrawnSkin skin = hero.GetBelow<DrawnSkin>()!;
        Assert.Equal([hero.Transform.Find("Hip"), arm], skin.Bones);
        Engine.Graphics.Mesh mesh = skin.Mesh!;
        Assert.Equal([default, new(-1, 0, 0), new(0, 1, 0)], mesh.Positions);
        Assert.Equal([new(0, 0), new(1, 0), new(0, 1)], mesh.Uv);
        // The front face still points along +z, as in the file.
        Vector3[] corners = [.. mesh.Triangles.Select(corner => mesh.Positions[corner])];
        Assert.Equal(Vector3.UnitZ, Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]));
        Assert.Equal((1, 1f), (mesh.Skin!.Vertices[1].A, mesh.Skin.Vertices[1].Weights.X));
        // In the bind pose, a bone's matrix and its inverse bind matrix cancel out.
        Assert.True((arm.LocalToWorld * mesh.Skin.Inverses[1]).Point(new(1, 2, 3)) == new Vector3(1, 2, 3));

        AnimationController controller = bundle.Load<AnimationController>("hero.controller")!;
        MotionClip clip = Assert.Single(controller.Clips);
        Assert.Equal(("turn", 1, false), (clip.Name, clip.Length, clip.Loops));
        Assert.Equal([new(0.5f, "OnTurn", "left"), new(1, "OnEnd", 1)], clip.Events);
        hero.Add<Animator>().Controller = controller;
        host.Step(0.5f);
        // Mirroring x turns the file's rotation towards +x into one towards -x.
        Assert.True((arm.Forward - -Vector3.UnitX).Length() < 0.001f, arm.Forward.ToString());
    }

    [Fact]
    public void Skin_bounds_follow_the_bones_that_hold_the_mesh()
    {
        using var host = new HeadlessHost();
        SceneObject hero = Instantiate(Model());
        DrawnSkin skin = hero.GetBelow<DrawnSkin>()!;
        // As in a part whose bone list lacks the root bone.
        skin.RootBone = new SceneObject("elsewhere").Transform;
        skin.RootBone.Position = new(50);
        hero.Transform.Find("Hip/Arm")!.LocalPosition += new Vector3(-9, 0, 0);
        Assert.Equal(Box.Between(new(-10, 0, 0), new(0, 1, 0)), skin.Bounds);
    }

    [Theory]
    [InlineData(AlphaMode.OPAQUE, 0.2f, false, false, 1)]
    [InlineData(AlphaMode.MASK, 0.2f, false, false, 0)]
    [InlineData(AlphaMode.MASK, 0.4f, false, false, 1)]
    [InlineData(AlphaMode.BLEND, 0.4f, false, false, 0.4f)]
    [InlineData(AlphaMode.OPAQUE, 1, false, true, 0)]
    [InlineData(AlphaMode.OPAQUE, 1, true, true, 1)]
    [InlineData(AlphaMode.OPAQUE, 1, true, false, 1, false)]
    [InlineData(AlphaMode.OPAQUE, 1, true, true, 1, false)]
    public void Model_materials_support_cutout_blending_lit_back_faces_and_missing_normals(
        AlphaMode mode, float alpha, bool isDoubleSided, bool fromBehind, float brightness, bool hasNormals = true)
    {
        using var host = new HeadlessHost(new() { Width = 32, Height = 32 }, drawing: true);
        SceneObject leaf = Instantiate(Model(root =>
        {
            Material material = root.CreateMaterial("Leaf");
            material.InitializePBRMetallicRoughness();
            material.Alpha = mode;
            material.AlphaCutoff = mode == AlphaMode.MASK ? 0.3f : 0.5f;
            material.DoubleSided = isDoubleSided;
            MaterialChannel baseColor = material.FindChannel("BaseColor")!.Value;
            baseColor.Color = new(1, 1, 1, alpha);
            MeshPrimitive triangle = root.LogicalMeshes[0].Primitives[0];
            triangle.Material = material;
            if (hasNormals)
                triangle.SetVertexAccessor("NORMAL", Data<Vector3>(root, [Vector3.UnitZ, Vector3.UnitZ, Vector3.UnitZ], DimensionType.VEC3));
        }));
        var camera = new SceneObject("camera").Add<Engine.Rendering.Camera>();
        camera.Background = Color.Black;
        camera.Transform.Position = new(-0.3f, 0.3f, fromBehind ? -1 : 1);
        camera.Transform.LookAt(new(-0.3f, 0.3f, 0));
        // With the ambient light this adds up to 1.
        camera.SceneObject.Add<Light>().Intensity = 0.65f;
        host.Step();
        Assert.Equal(brightness, host.Picture().Sample(0.5f, 0.5f).R, 0.02f);
        Assert.Empty(host.Entries);
        // Once it is faded by code, it must be drawn after what is behind it.
        Engine.Graphics.Material faded = leaf.GetBelow<DrawnSkin>()!.OwnMaterial!;
        faded.IsBlended = true;
        Assert.Equal(3000, faded.Queue);
        if (alpha < 1)
            return;
        // The shader of what fades before the camera begins with the same light.
        faded.Shader = Engine.Graphics.Shader.Find("Scene/GradualTransparent")!;
        host.Step(0.001f);
        Assert.Equal(brightness, host.Picture().Sample(0.5f, 0.5f).R, 0.02f);
    }

    [Fact]
    public void A_material_can_scale_and_move_its_texture()
    {
        using var host = new HeadlessHost();
        SceneObject hero = Instantiate(Model(root =>
        {
            Material material = root.CreateMaterial("Atlas");
            material.InitializePBRMetallicRoughness();
            MaterialChannel baseColor = material.FindChannel("BaseColor")!.Value;
            baseColor.SetTexture(0, root.UseImage(new SharpGLTF.Memory.MemoryImage(new Engine.Graphics.Texture(1, 1).ToPng())));
            baseColor.SetTransform(offset: new(0.5f, 0), scale: new(0.25f));
            root.LogicalMeshes[0].Primitives[0].Material = material;
        }));
        Assert.Equal([new(0.5f, 0.75f), new(0.75f, 0.75f), new(0.5f, 1)], hero.GetBelow<DrawnSkin>()!.Mesh!.Uv);
    }

    [Fact]
    public void Thousands_of_nodes_with_one_name_are_numbered_without_quadratic_cost()
    {
        byte[] glb = Model(root =>
        {
            for (int i = 0; i < 3000; i++)
                root.UseScene("scene").CreateNode("Tree");
        });
        long before = GC.GetAllocatedBytesForCurrentThread();
        ModelFile model = ModelFile.Read(glb);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 30_000_000);
        Assert.Equal(["Tree", "Tree 1", "Tree 2999"], [model.Nodes[3].Name, model.Nodes[4].Name, model.Nodes[^1].Name]);
    }

    [Theory]
    [InlineData("own child", "its own descendant")]
    [InlineData("cycle", "its own descendant")]
    [InlineData("huge accessor", "more elements than the file can hold")]
    [InlineData("huge spline time", "clips may last")]
    [InlineData("shared spline", "would expand")]
    [InlineData("cut short", "cut short")]
    [InlineData("image file", "export it with all data in the .glb")]
    [InlineData("compressed", "export it without compression")]
    [InlineData("instanced", "export it without instancing")]
    public void A_model_that_can_not_be_read_gives_one_clear_error_and_takes_little_memory(string damage, string reason)
    {
        using var host = new HeadlessHost();
        var still = (default(Vector3), default(Vector3), default(Vector3));
        byte[] glb = damage switch
        {
            "own child" => Patched(root => root["nodes"]![0]!["children"] = new JsonArray(0)),
            "cycle" => Patched(root => root["nodes"]![2]!["children"] = new JsonArray(1)),
            "huge accessor" => Patched(root => root["accessors"]![0] = new JsonObject { ["componentType"] = 5126, ["type"] = "VEC3", ["count"] = 1 << 28 }),
            "huge spline time" => Model(root => root.LogicalAnimations[0].CreateTranslationChannel(
                root.LogicalNodes[2], new Dictionary<float, (Vector3, Vector3, Vector3)> { [0] = still, [5e6f] = still })),
            "shared spline" => Patched(root =>
            {
                JsonArray channels = root["animations"]![0]!["channels"]!.AsArray();
                for (int i = 0; i < 100; i++)
                {
                    root["nodes"]!.AsArray().Add(new JsonObject());
                    channels.Add(channels[1]!.DeepClone());
                    channels[^1]!["target"]!["node"] = 3 + i;
                }
            }, root => root.LogicalAnimations[0].CreateTranslationChannel(
                root.LogicalNodes[2], Enumerable.Range(0, 500).ToDictionary(key => key * 2f, _ => still))),
            "image file" => Patched(root => root["images"] = new JsonArray(new JsonObject { ["uri"] = "wall.png" })),
            "compressed" => Patched(root => root["extensionsRequired"] = new JsonArray("KHR_draco_mesh_compression")),
            "instanced" => Patched(root => root["nodes"]![0]!["extensions"] = new JsonObject { ["EXT_mesh_gpu_instancing"] = new JsonObject() }),
            _ => Model()[..^40],
        };
        Bundle bundle = Content.Open(("hero.glb", glb));
        long before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Null(bundle.Load<SceneObject>("hero.glb"));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 5_000_000);
        Assert.Contains(reason, Assert.Single(host.Entries).Text);
    }
}
