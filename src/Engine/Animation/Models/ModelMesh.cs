using Engine.Graphics;
using SharpGLTF.Schema2;
using Mesh = Engine.Graphics.Mesh;

namespace Engine.Animation;

/// <summary>The triangles of one material in a <see cref="ModelFile"/>.</summary>
public sealed class ModelMesh
{
    private readonly Vector3[] positions;
    private readonly Vector3[] normals;
    private readonly Vector2[] uv;
    private readonly Color32[] colors;
    private readonly int[] triangles;
    private readonly MeshSkin? binding;

    internal ModelMesh(string name, MeshPrimitive source, ModelMaterial material, ModelSkin? skin)
    {
        Name = name;
        Material = material;
        positions = [.. source.GetVertexAccessor("POSITION").AsVector3Array().Select(GltfSpace.ToEngine)];
        normals = [.. source.GetVertexAccessor("NORMAL")?.AsVector3Array().Select(GltfSpace.ToEngine) ?? []];
        MaterialChannel? color = source.Material?.FindChannel("BaseColor");
        // A material may scale and move its texture, as optimised files do. The engine's v runs upwards.
        Matrix3x2 toTexture = (color?.TextureTransform?.Matrix ?? Matrix3x2.Identity) * new Matrix3x2(1, 0, 0, -1, 0, 1);
        uv = [.. source.GetVertexAccessor($"TEXCOORD_{color?.TextureCoordinate ?? 0}")?.AsVector2Array().Select(uv => Vector2.Transform(uv, toTexture)) ?? []];
        colors = [.. source.GetVertexAccessor("COLOR_0")?.AsColorArray(1).Select(static c => Srgb.FromLinear(c).To32()) ?? []];
        // Mirroring x reverses the winding order, so two indices of each triangle are swapped.
        triangles = [.. source.GetTriangleIndices().SelectMany(static corners => new[] { corners.A, corners.C, corners.B })];
        if (skin == null || source.GetVertexAccessor("JOINTS_0") is not { } joints || source.GetVertexAccessor("WEIGHTS_0") is not { } weights)
            return;
        Skin = skin;
        IEnumerable<BoneWeights> corners = joints.AsVector4Array()
            .Zip(weights.AsVector4Array(), static (j, w) => new BoneWeights((ushort)j.X, (ushort)j.Y, (ushort)j.Z, (ushort)j.W, Normalized(w)));
        binding = MeshSkin.Bind(positions, [.. corners], skin.InverseBindMatrices);
    }

    /// <summary>The part name by which content refers to this mesh.</summary>
    public string Name { get; }

    public ModelMaterial Material { get; }

    /// <summary>Null for a rigid mesh.</summary>
    public ModelSkin? Skin { get; }

    /// <summary>The bounding box in mesh space.</summary>
    public Box Bounds => Box.Around(positions);

    /// <summary>For each joint that moves vertices, the box around them in that joint's space. Empty for a rigid mesh.</summary>
    public IReadOnlyList<(int Joint, Box Bounds)> JointBounds => binding?.BoneBounds ?? [];

    internal Mesh MakeMesh() => new() { Positions = positions, Normals = normals, Uv = uv, Colors = colors, Triangles = triangles, Skin = binding };

    // Only the first four joints of a vertex are read; the missing weight would pull it towards the origin.
    private static Vector4 Normalized(Vector4 weights) => Vector4.Sum(weights) is > 0 and var sum ? weights / sum : weights;
}
