using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;
using SharpGLTF.Transforms;

namespace Content.Figure;

/// <summary>Writes the small game's figure as one .glb, laid out as a modelling tool would export it: an armature, all meshes and all clips.</summary>
public sealed class FigureFile
{
    private const int KeysPerSecond = 30;

    private readonly ModelRoot root = ModelRoot.CreateModel();
    private readonly Dictionary<Joint, Node> joints = [];
    private readonly Material cloth;
    private readonly Material plain;

    private FigureFile()
    {
        cloth = AddMaterial("Cloth", flagWeight: 1);
        plain = AddMaterial("Plain", flagWeight: 0);
    }

    public static byte[] Make() => new FigureFile().Write();

    private byte[] Write()
    {
        Scene scene = root.UseScene("Figure");
        root.DefaultScene = scene;
        Node armature = scene.CreateNode("Armature");
        Skin skin = AddSkeleton(armature);
        AddNode(armature, "Overhead", new(0, 2.15f, 0));
        AddNode(joints[Joint.LeftHand], "LeftGrip", new(0, -0.06f, 0));
        Node grip = AddNode(joints[Joint.RightHand], "RightGrip", new(0, -0.06f, 0));

        foreach (var (name, shape) in new[] { ("Head", Wardrobe.Head()), ("Knight", Wardrobe.Knight()), ("Mage", Wardrobe.Mage()) })
            AddMesh(scene.CreateNode(name), shape, skin);
        foreach (var (name, shape) in new[] { ("Hair", Wardrobe.Hair()), ("Helmet", Wardrobe.Helmet()), ("Hat", Wardrobe.Hat()) })
            AddMesh(AddNode(joints[Joint.Skull], name, -Rig.PositionOf(Joint.Skull)), shape);
        foreach (var (name, shape) in new[] { ("Sword", Wardrobe.Sword()), ("Staff", Wardrobe.Staff()) })
            AddMesh(AddNode(grip, name, Vector3.Zero, pitch: MathF.PI / 2), shape);
        foreach (Move move in Moves.All)
            AddClip(move);
        return root.WriteGLB().ToArray();
    }

    private static Node AddNode(Node parent, string name, Vector3 position, float pitch = 0)
    {
        Node node = parent.CreateNode(name);
        node.LocalTransform = new AffineTransform(Vector3.One, Quaternion.CreateFromAxisAngle(Vector3.UnitX, pitch), position);
        return node;
    }

    private static Vector4 ColorOf(Paint paint) => new Vector4(paint.Rgb >> 16, paint.Rgb >> 8 & 0xFF, paint.Rgb & 0xFF, 255) / 255;

    private Material AddMaterial(string name, float flagWeight)
    {
        Material material = root.CreateMaterial(name);
        material.InitializePBRMetallicRoughness();
        material.Extras = new JsonObject { ["_FlagWeight"] = flagWeight };
        return material;
    }

    private Skin AddSkeleton(Node armature)
    {
        foreach (Joint joint in Rig.Joints)
        {
            Node parent = Rig.ParentOf(joint) is { } above ? joints[above] : armature;
            joints[joint] = AddNode(parent, Rig.NameOf(joint), Rig.PositionOf(joint) - parent.WorldMatrix.Translation);
        }

        Skin skin = root.CreateSkin("Figure");
        skin.BindJoints(Matrix4x4.Identity, [.. Rig.Joints.Select(joint => joints[joint])]);
        return skin;
    }

    private void AddMesh(Node node, Shape shape, Skin? skin = null)
    {
        Mesh mesh = root.CreateMesh(node.Name);
        foreach (IGrouping<bool, Vertex> vertices in shape.Vertices.GroupBy(vertex => vertex.Paint.IsCloth))
        {
            MeshPrimitive primitive = mesh.CreatePrimitive();
            primitive.Material = vertices.Key ? cloth : plain;
            AddAttribute(primitive, "POSITION", DimensionType.VEC3, [.. vertices.Select(v => v.Position)]);
            AddAttribute(primitive, "NORMAL", DimensionType.VEC3, [.. vertices.Select(v => v.Normal)]);
            AddAttribute(primitive, "COLOR_0", DimensionType.VEC4, [.. vertices.Select(v => ColorOf(v.Paint))]);
            // There is no texture; the dissolve takes its noise from these.
            AddAttribute(primitive, "TEXCOORD_0", DimensionType.VEC2, [.. vertices.Select(v => new Vector2(v.Position.X + v.Position.Z, v.Position.Y) / 2)]);
            if (skin == null)
                continue;
            byte[] indices = [.. vertices.SelectMany(v => new byte[] { (byte)v.Joint, v.Second == v.Joint ? default : (byte)v.Second, 0, 0 })];
            AddAttribute(primitive, "JOINTS_0", DimensionType.VEC4, indices, EncodingType.UNSIGNED_BYTE);
            AddAttribute(primitive, "WEIGHTS_0", DimensionType.VEC4, [.. vertices.Select(v => v.Second == v.Joint ? Vector4.UnitX : new(0.5f, 0.5f, 0, 0))]);
        }

        node.Mesh = mesh;
        node.Skin = skin;
    }

    private void AddAttribute<T>(MeshPrimitive primitive, string name, DimensionType dimensions, T[] values, EncodingType encoding = EncodingType.FLOAT)
        where T : unmanaged
    {
        var format = new AttributeFormat(dimensions, encoding);
        byte[] bytes = MemoryMarshal.AsBytes<T>(values).ToArray();
        Accessor accessor = root.CreateAccessor();
        accessor.SetVertexData(root.UseBufferView(bytes, 0, null, 0, BufferMode.ARRAY_BUFFER), 0, bytes.Length / format.ByteSize, format);
        primitive.SetVertexAccessor(name, accessor);
    }

    private void AddClip(Move move)
    {
        Animation clip = root.CreateAnimation(move.Name);
        clip.CreateTranslationChannel(joints[Joint.Pelvis], Sample(move, stance => Rig.PositionOf(Joint.Pelvis) + stance.Offset, Vector3.Lerp));
        foreach (Joint joint in Rig.Joints.Where(joint => move.Keys.Any(key => key.Stance.Angles.ContainsKey(joint))))
            clip.CreateRotationChannel(joints[joint], Sample(move, stance => stance.RotationOf(joint), Quaternion.Slerp));
    }

    private static Dictionary<float, T> Sample<T>(Move move, Func<Stance, T> valueOf, Func<T, T, float, T> mix)
    {
        var samples = new Dictionary<float, T>();
        for (int frame = 0; frame <= MathF.Round(move.Keys[^1].Time * KeysPerSecond); frame++)
        {
            float time = (float)frame / KeysPerSecond;
            int index = Math.Min(Array.FindLastIndex(move.Keys, key => key.Time <= time), move.Keys.Length - 2);
            var (from, to) = (move.Keys[index], move.Keys[index + 1]);
            float t = Math.Min(1, (time - from.Time) / (to.Time - from.Time));
            samples[time] = mix(valueOf(from.Stance), valueOf(to.Stance), move.IsEased ? t * t * (3 - 2 * t) : t);
        }

        return samples;
    }
}
