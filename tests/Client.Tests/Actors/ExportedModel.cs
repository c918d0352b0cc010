/*
 * Writes a binary glTF file by hand: a JSON description followed by one block of binary data. Make
 * picks the space of the vertices, and Write builds the description while Quad, Accessor and View
 * append to the shared buffer and lists. Those helpers return the index of what they added, which
 * is how the description refers to it. The lists only grow, so an instance serves for a single
 * Write, and Make creates a new one each time.
 */
using System.Runtime.InteropServices;
using System.Text.Json;
using SkiaSharp;

namespace Client.Tests.Actors;

/// <summary>
/// A .glb with the habits of exporters, written without the glTF library: a z-up armature in centimetres, children before their parents,
/// joints in their own order, a mesh named like a bone, linear colors, a zero tangent and weights that don't add up to 1.
/// Its quads stand in the plane x = 0. The clip "bow" lifts the armature by 0.5 m and turns the head by 90°.
/// </summary>
internal sealed class ExportedModel
{
    /// <summary>
    /// These are positions in the nodes array of Write, so reordering that array means changing
    /// them too. The next line holds glTF's codes for component types.
    /// </summary>
    private const int Head = 0, Hips = 1, Hand = 2, Mesh = 3, Hat = 4, Armature = 5;
    private const int UnsignedByte = 5121, UnsignedShort = 5123, Float = 5126;

    /// <summary>
    /// Maps armature space to metres with y up, as the "doll" node does: a height of 150 along z
    /// becomes y = 1.5, and y = 100 becomes z = -1.
    /// </summary>
    private static readonly Matrix4x4 armature = Matrix4x4.CreateScale(0.01f) * Matrix4x4.CreateRotationX(-MathF.PI / 2);
    /// <summary>
    /// Runs parallel to jointPositions and to the skinned quads: quad i is centred on joint i,
    /// bound to it and painted with material i.
    /// </summary>
    private static readonly int[] joints = [Hand, Hips, Head];
    /// <summary>
    /// Positions in armature space, the sums of the node translations: the hand is at (0, 0, 50) +
    /// (0, 100, 0). They must follow any change of those nodes.
    /// </summary>
    private static readonly Vector3[] jointPositions = [new(0, 100, 50), new(0, 0, 50), new(0, 0, 150)];

    private readonly List<byte> buffer = [];
    private readonly List<object> views = [];
    private readonly List<object> accessors = [];

    /// <param name="meshInMetres">Exporters either apply the armature's transform to the vertices or leave it to the joints.</param>
    public static byte[] Make(bool meshInMetres) => new ExportedModel().Write(meshInMetres ? armature : Matrix4x4.Identity);

    private byte[] Write(Matrix4x4 toMesh)
    {
        float sin45 = MathF.Sqrt(0.5f);
        Matrix4x4.Invert(toMesh, out Matrix4x4 fromMesh);
        // Takes a vertex from mesh space back to armature space and then relative to its joint. A
        // translation is enough for the second step because the joints have no rotation or scale
        // at rest.
        Matrix4x4[] inverses = Array.ConvertAll(jointPositions, at => fromMesh * Matrix4x4.CreateTranslation(-at));
        // Both samplers share these key times. glTF requires min and max on an animation's input.
        int times = Accessor<float>([0, 1], "SCALAR", Float, min: [0], max: [1]);
        // Initializers run in the order written, and several of them append binary data. The
        // buffer's length therefore has to stay last, or it would miss the bytes added after it.
        var document = new
        {
            asset = new { version = "2.0" },
            scenes = new[] { new { nodes = new[] { Armature } } },
            nodes = new object[]
            {
                new { name = "Head", translation = new[] { 0, 0, 100 }, children = new[] { Hat } },
                new { name = "rig:Hips", translation = new[] { 0, 0, 50 }, children = new[] { Head, Hand } },
                new { name = "rig:Hand", translation = new[] { 0, 100, 0 } },
                new { name = "Head", mesh = 0, skin = 0 },
                new { name = "Hat", mesh = 1, translation = new[] { 0, 0, 70 } },
                new { name = "doll", rotation = new[] { -sin45, 0, 0, sin45 }, scale = new[] { 0.01, 0.01, 0.01 }, children = new[] { Mesh, Hips } },
            },
            skins = new[]
            {
                new { joints, inverseBindMatrices = Accessor(inverses, "MAT4", Float) },
            },
            meshes = new object[]
            {
                new { name = "Cube.001", primitives = jointPositions.Select((at, i) => Quad(at, 40, toMesh, material: i, joint: i)).ToArray() },
                new { name = "", primitives = new[] { Quad(Vector3.Zero, 20, Matrix4x4.Identity, material: 3, joint: null) } },
            },
            materials = new object[]
            {
                new { name = "Veil", alphaMode = "BLEND", doubleSided = true, pbrMetallicRoughness = new { baseColorFactor = new[] { 0, 0, 1, 0.5 } } },
                new { name = "Material #1", pbrMetallicRoughness = new { baseColorTexture = new { index = 0 } } },
                new { name = "Leaf", alphaMode = "MASK", pbrMetallicRoughness = new { baseColorTexture = new { index = 0 } } },
                new { name = "Felt", pbrMetallicRoughness = new { baseColorFactor = new[] { 0.214, 0.214, 0.214, 1 } } },
            },
            textures = new[] { new { source = 0 } },
            images = new[] { new { mimeType = "image/png", bufferView = View(RedAboveClearGreen()) } },
            animations = new[]
            {
                new
                {
                    name = "doll|bow",
                    samplers = new[]
                    {
                        new { input = times, output = Accessor([Vector3.Zero, Vector3.UnitY / 2], "VEC3", Float) },
                        new { input = times, output = Accessor([Quaternion.Identity, new(sin45, 0, 0, sin45)], "VEC4", Float) },
                    },
                    channels = new[]
                    {
                        new { sampler = 0, target = new { node = Armature, path = "translation" } },
                        new { sampler = 1, target = new { node = Head, path = "rotation" } },
                    },
                },
            },
            accessors,
            bufferViews = views,
            buffers = new[] { new { byteLength = buffer.Count } },
        };
        byte[] json = JsonSerializer.SerializeToUtf8Bytes(document);
        // Chunks must end on a multiple of 4 bytes, and JSON is padded with spaces: a length of 5
        // gives -5 & 3 = 3 of them. The binary chunk needs nothing here, as View has already
        // padded it.
        json = [.. json, .. "   "u8[..(-json.Length & 3)]];
        byte[] chunks = [.. Int(json.Length), .. "JSON"u8, .. json, .. Int(buffer.Count), .. "BIN\0"u8, .. buffer];
        // The total length includes the 12 bytes of this header: magic, version and the length
        // itself.
        return [.. "glTF"u8, .. Int(2), .. Int(12 + chunks.Length), .. chunks];

        static byte[] Int(int value) => BitConverter.GetBytes(value);
    }

    private static byte[] RedAboveClearGreen()
    {
        using var image = new SKBitmap(new SKImageInfo(1, 8, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        // Read as little-endian RGBA bytes, this is opaque red for the upper four rows. The next
        // value is green with alpha 0, which shows as green in an opaque material and vanishes in
        // a masked one; unpremultiplied alpha keeps that green.
        MemoryMarshal.Cast<byte, uint>(image.GetPixelSpan())[..4].Fill(0xFF0000FF);
        MemoryMarshal.Cast<byte, uint>(image.GetPixelSpan())[4..].Fill(0x0000FF00);
        using SKData png = image.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    private object Quad(Vector3 center, float halfSize, Matrix4x4 toMesh, int material, int? joint)
    {
        Vector2[] uv = [new(0, 1), new(1, 1), new(1, 0), new(0, 0)];
        // Texture v runs downwards, so v = 0 is the top edge: around (0, 0, 50) with half size 40,
        // uv (0, 1) lands at (0, 40, 10). The normals below skip toMesh because the armature turns
        // about x and leaves that axis alone.
        Vector3[] corners = Array.ConvertAll(uv, at => Vector3.Transform(center + new Vector3(0, 1 - 2 * at.X, 1 - 2 * at.Y) * halfSize, toMesh));
        Vector3 min = corners.Aggregate(Vector3.Min), max = corners.Aggregate(Vector3.Max);
        var attributes = new Dictionary<string, int>
        {
            ["POSITION"] = Accessor(corners, "VEC3", Float, [min.X, min.Y, min.Z], [max.X, max.Y, max.Z]),
            ["NORMAL"] = Accessor(Array.ConvertAll(uv, _ => -Vector3.UnitX), "VEC3", Float),
            ["TANGENT"] = Accessor(Array.ConvertAll(uv, _ => Vector4.UnitW), "VEC4", Float),
            ["TEXCOORD_0"] = Accessor(uv, "VEC2", Float),
        };
        if (joint is { } index)
        {
            // One uint fills the four joint bytes: the index goes into the lowest and the other
            // three are 0, matching the single nonzero weight.
            attributes["JOINTS_0"] = Accessor(Array.ConvertAll(uv, _ => (uint)index), "VEC4", UnsignedByte);
            attributes["WEIGHTS_0"] = Accessor(Array.ConvertAll(uv, _ => Vector4.UnitX * 0.8f), "VEC4", Float);
        }

        // Both triangles wind counterclockwise around the normal -x, which makes that side the
        // front in glTF.
        return new { attributes, indices = Accessor<ushort>([0, 1, 2, 2, 3, 0], "SCALAR", UnsignedShort), material };
    }

    /// <summary>
    /// Each T must be exactly one element of the given type and component type, since the count is
    /// taken from the array's length.
    /// </summary>
    private int Accessor<T>(T[] values, string type, int componentType, float[]? min = null, float[]? max = null) where T : unmanaged
    {
        int bufferView = View(MemoryMarshal.AsBytes<T>(values));
        int count = values.Length;
        // Without limits the two properties are left out entirely instead of being written as
        // null.
        accessors.Add(min == null ? new { bufferView, componentType, count, type } : new { bufferView, componentType, count, type, min, max });
        return accessors.Count - 1;
    }

    private int View(ReadOnlySpan<byte> bytes)
    {
        views.Add(new { buffer = 0, byteOffset = buffer.Count, byteLength = bytes.Length });
        buffer.AddRange(bytes);
        // Zeros bring the next offset to a multiple of 4, as floats need: 13 bytes get 3 more. The
        // view's own length leaves them out.
        buffer.AddRange(new byte[-bytes.Length & 3]);
        return views.Count - 1;
    }
}
