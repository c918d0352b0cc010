using System.Runtime.InteropServices;
using Engine.Animation;
using Engine.Application;
using Engine.Assets;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using SharpGLTF.Schema2;

namespace Engine.Tests.Animation;

public sealed class ModelTests
{
    /// <summary>A triangle on two bones, the upper of which turns a quarter about y in a second.</summary>
    private static byte[] Model()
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
        turn.CreateRotationChannel(arm, new Dictionary<float, Quaternion> { [0] = Quaternion.Identity, [1] = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2) }, true);
        return root.WriteGLB().ToArray();
    }

    private static Accessor Data<T>(ModelRoot root, T[] values, DimensionType dimensions, EncodingType encoding = EncodingType.FLOAT) where T : unmanaged
    {
        Accessor accessor = root.CreateAccessor();
        accessor.SetVertexData(root.UseBufferView(MemoryMarshal.AsBytes<T>(values).ToArray(), 0, null, 0, BufferMode.ARRAY_BUFFER), 0, 3, new SharpGLTF.Memory.AttributeFormat(dimensions, encoding));
        return accessor;
    }

    [Fact]
    public void A_model_is_a_template_with_parts()
    {
        using var host = new HeadlessHost();
        string path = Folders.Temporary + "/a.bundle";
        Bundle.Write(path, [("Assets/hero.glb", Model()), ("broken.glb", "glTF nonsense"u8.ToArray()),
            ("turn.clip", """{ "clip": "@Assets/hero.glb#turn", "loops": false, "events": [[0.5, "OnTurn", "left"]] }"""u8.ToArray()),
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
        // The front looks along +z, as it did there.
        Vector3[] corners = [.. mesh.Triangles.Select(corner => mesh.Positions[corner])];
        Assert.Equal(Vector3.UnitZ, Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]));
        Assert.Equal((1, 1f), (mesh.Skin!.Corners[1].A, mesh.Skin.Corners[1].Weights.X));
        // Bound where it stood: the way into the bone and back leads nowhere.
        Assert.True((arm.LocalToWorld * mesh.Skin.Inverses[1]).Point(new(1, 2, 3)) == new Vector3(1, 2, 3));

        AnimationController controller = bundle.Load<AnimationController>("hero.controller")!;
        MotionClip clip = Assert.Single(controller.Clips);
        Assert.Equal(("turn", 1, false, new ClipEvent(0.5f, "OnTurn", "left")), (clip.Name, clip.Length, clip.Loops, clip.Events[0]));
        hero.Add<Animator>().Controller = controller;
        host.Step(0.5f);
        // Seen from above it turned to the left there, so here it turns to the right.
        Assert.True((arm.Forward - -Vector3.UnitX).Length() < 0.001f, arm.Forward.ToString());
    }
}
