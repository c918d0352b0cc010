/*
 * Collects meshes in one glTF model and serialises it to bytes. Callers create nodes through Scene
 * and Root, then AddMesh turns a Shape's vertices into one primitive per material, and
 * AddAttribute stores each vertex property as an accessor. ToBytes comes last, since it writes the
 * model as it stands.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;
using Engine.Maths;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;

namespace Content.Figure;

/// <summary>A .glb with one scene whose meshes are <see cref="Shape"/>s.</summary>
internal sealed class GlbWriter
{
    private readonly Material cloth;
    private readonly Material plain;

    public GlbWriter()
    {
        Root.DefaultScene = Root.UseScene("Scene");
        cloth = AddMaterial("Cloth", flagWeight: 1);
        plain = AddMaterial("Plain", flagWeight: 0);
    }

    public ModelRoot Root { get; } = ModelRoot.CreateModel();

    public Scene Scene => Root.DefaultScene;

    public void AddMesh(Node node, Shape shape, Skin? skin = null)
    {
        Mesh mesh = Root.CreateMesh(node.Name);
        // Without indices, three consecutive vertices form a triangle. GroupBy keeps their order,
        // but the corners of a triangle must agree on IsCloth, or the split would tear it apart.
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
            // A vertex has four joint slots. One that follows a single joint leaves the second
            // slot at 0 with weight 0; otherwise both joints pull with 0.5, so the weights add up
            // to 1.
            byte[] indices = [.. vertices.SelectMany(v => new byte[] { (byte)v.Joint, v.Second == v.Joint ? default : (byte)v.Second, 0, 0 })];
            AddAttribute(primitive, "JOINTS_0", DimensionType.VEC4, indices, EncodingType.UNSIGNED_BYTE);
            AddAttribute(primitive, "WEIGHTS_0", DimensionType.VEC4, [.. vertices.Select(v => v.Second == v.Joint ? Vector4.UnitX : new(0.5f, 0.5f, 0, 0))]);
        }

        node.Mesh = mesh;
        node.Skin = skin;
    }

    public byte[] ToBytes() => Root.WriteGLB().ToArray();

    /// <summary>
    /// glTF defines vertex colours as linear, while paints hold sRGB bytes: 0x80 becomes about 0.5
    /// and then 0.22.
    /// </summary>
    private static Vector4 ColorOf(Paint paint) => Srgb.ToLinear(new Vector4(paint.Rgb >> 16, paint.Rgb >> 8 & 0xFF, paint.Rgb & 0xFF, 255) / 255);

    private Material AddMaterial(string name, float flagWeight)
    {
        Material material = Root.CreateMaterial(name);
        material.InitializePBRMetallicRoughness();
        material.Extras = new JsonObject { ["_FlagWeight"] = flagWeight };
        return material;
    }

    private void AddAttribute<T>(MeshPrimitive primitive, string name, DimensionType dimensions, T[] values, EncodingType encoding = EncodingType.FLOAT)
        where T : unmanaged
    {
        var format = new AttributeFormat(dimensions, encoding);
        byte[] bytes = MemoryMarshal.AsBytes<T>(values).ToArray();
        Accessor accessor = Root.CreateAccessor();
        // The byte length gives the vertex count, so T must be as large as the format: three
        // Vector3 take 36 bytes, and 36 / 12 = 3.
        accessor.SetVertexData(Root.UseBufferView(bytes, 0, null, 0, BufferMode.ARRAY_BUFFER), 0, bytes.Length / format.ByteSize, format);
        primitive.SetVertexAccessor(name, accessor);
    }
}
