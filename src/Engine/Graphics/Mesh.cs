using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A triangle mesh with clockwise front faces. After changing an array's elements, assign the array again to upload it.</summary>
public sealed class Mesh : EngineObject
{
    private Box? bounds;
    private Vector3[] positions = [], normals = [];
    private Vector2[] uv = [];
    private Color32[] colors = [];
    private int[] triangles = [];
    private Geometry? geometry;
    private bool isBuilt;

    /// <summary>The vertex positions.</summary>
    public Vector3[] Positions { get => positions; set => Change(ref positions, value); }

    /// <summary>The vertex normals; may be empty.</summary>
    public Vector3[] Normals { get => normals; set => Change(ref normals, value); }

    /// <summary>The texture coordinates; may be empty.</summary>
    public Vector2[] Uv { get => uv; set => Change(ref uv, value); }

    /// <summary>The vertex colours; white when empty.</summary>
    public Color32[] Colors { get => colors; set => Change(ref colors, value); }

    /// <summary>Three vertex indices per triangle. An index out of range logs an error, and the mesh is not drawn.</summary>
    public int[] Triangles { get => triangles; set => Change(ref triangles, value); }

    /// <summary>The bounding box of the vertices.</summary>
    public Box Bounds => bounds ??= Box.Around(positions);

    /// <summary>The bone weights and bind poses; null for a rigid mesh.</summary>
    internal MeshSkin? Skin
    {
        get;
        set
        {
            field = value;
            Forget();
        }
    }

    /// <summary>Incremented whenever an array is assigned.</summary>
    internal int Version { get; private set; }

    /// <summary>The GPU buffers, built on first use; null when the mesh is empty or has an invalid index.</summary>
    internal Geometry? Geometry
    {
        get
        {
            if (!isBuilt)
                geometry = Build();
            isBuilt = true;
            return geometry;
        }
    }

    internal override void Remove()
    {
        base.Remove();
        geometry?.Dispose();
        geometry = null;
    }

    internal override EngineObject CopyAsset() => new Mesh
    {
        Name = Name + "(Clone)",
        Positions = [.. positions],
        Normals = [.. normals],
        Uv = [.. uv],
        Colors = [.. colors],
        Triangles = [.. triangles],
        Skin = Skin,
    };

    private void Change<T>(ref T[] array, T[] value)
    {
        ArgumentNullException.ThrowIfNull(value);
        ThrowIfDestroyed();
        array = value;
        Version++;
        bounds = null;
        Forget();
    }

    private void Forget()
    {
        isBuilt = false;
        geometry?.Dispose();
        geometry = null;
    }

    private Geometry? Build()
    {
        if (triangles.Length == 0)
            return null;
        foreach (int corner in triangles)
        {
            if ((uint)corner < (uint)positions.Length)
                continue;
            Log.Error($"The mesh \"{Name}\" has {positions.Length} corners, but a triangle asks for number {corner}.", this);
            return null;
        }

        var parts = new List<VertexPart>();
        int stride = 0;
        int positionPlace = Part<Vector3>(positions, VertexAttribute.Position, VertexForm.Float3);
        int normalPlace = Part<Vector3>(normals, VertexAttribute.Normal, VertexForm.Float3);
        int uvPlace = Part<Vector2>(uv, VertexAttribute.Uv0, VertexForm.Float2);
        int colorPlace = Part<Color32>(colors, VertexAttribute.Color, VertexForm.Color32);
        int bonePlace = Part<BoneWeights>(Skin?.Corners ?? [], VertexAttribute.Bones, VertexForm.Number4);
        if (Skin != null)
            parts.Add(new(VertexAttribute.Weights, VertexForm.Float4, bonePlace + 4 * sizeof(ushort)));

        byte[] vertices = new byte[positions.Length * stride];
        Weave(positions, positionPlace);
        Weave(normals, normalPlace);
        Weave(uv, uvPlace);
        Weave(colors, colorPlace);
        Weave(Skin?.Corners ?? [], bonePlace);
        var built = new Geometry(new(stride, [.. parts]));
        built.WriteVertices<byte>(0, vertices);
        built.WriteIndices(0, triangles);
        return built;

        int Part<T>(T[] values, VertexAttribute attribute, VertexForm form)
        {
            if (values.Length == 0)
                return 0;
            parts.Add(new(attribute, form, stride));
            stride += Unsafe.SizeOf<T>();
            return stride - Unsafe.SizeOf<T>();
        }

        void Weave<T>(T[] values, int place) where T : unmanaged
        {
            for (int i = 0; i < Math.Min(values.Length, positions.Length); i++)
                MemoryMarshal.Write(vertices.AsSpan(i * stride + place), in values[i]);
        }
    }
}
