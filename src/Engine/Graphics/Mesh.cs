using System.Buffers;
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
    private Geometry? geometry, buffers;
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
            InvalidateGeometry();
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
        buffers?.Dispose();
        geometry = buffers = null;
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
        InvalidateGeometry();
    }

    // The buffers stay, for a mesh that changes in every frame.
    private void InvalidateGeometry() => isBuilt = false;

    /// <summary>Writes the arrays into the existing buffers, or into new ones if the mesh has other attributes than before.</summary>
    private Geometry? Build()
    {
        if (triangles.Length == 0)
            return null;
        foreach (int index in triangles)
        {
            if ((uint)index < (uint)positions.Length)
                continue;
            Log.Error($"The mesh \"{Name}\" has {positions.Length} vertices, but a triangle refers to index {index}.", this);
            return null;
        }

        var elements = new List<VertexElement>();
        int stride = 0;
        int positionOffset = AddElement<Vector3>(positions, VertexAttribute.Position, VertexFormat.Float3);
        int normalOffset = AddElement<Vector3>(normals, VertexAttribute.Normal, VertexFormat.Float3);
        int uvOffset = AddElement<Vector2>(uv, VertexAttribute.Uv0, VertexFormat.Float2);
        int colorOffset = AddElement<Color32>(colors, VertexAttribute.Color, VertexFormat.Color32);
        int boneOffset = AddElement<BoneWeights>(Skin?.Vertices ?? [], VertexAttribute.Bones, VertexFormat.UShort4);
        if (Skin != null)
            elements.Add(new(VertexAttribute.Weights, VertexFormat.Float4, boneOffset + 4 * sizeof(ushort)));

        int size = positions.Length * stride;
        byte[] vertices = ArrayPool<byte>.Shared.Rent(size);
        vertices.AsSpan(0, size).Clear();
        Interleave(positions, positionOffset);
        Interleave(normals, normalOffset);
        Interleave(uv, uvOffset);
        Interleave(colors, colorOffset);
        Interleave(Skin?.Vertices ?? [], boneOffset);
        if (buffers == null || !buffers.Layout.Elements.AsSpan().SequenceEqual(CollectionsMarshal.AsSpan(elements)))
        {
            buffers?.Dispose();
            buffers = new(new(stride, [.. elements]));
        }

        buffers.WriteVertices<byte>(0, vertices.AsSpan(0, size));
        buffers.WriteIndices(0, triangles);
        ArrayPool<byte>.Shared.Return(vertices);
        return buffers;

        int AddElement<T>(T[] values, VertexAttribute attribute, VertexFormat form)
        {
            if (values.Length == 0)
                return 0;
            elements.Add(new(attribute, form, stride));
            stride += Unsafe.SizeOf<T>();
            return stride - Unsafe.SizeOf<T>();
        }

        void Interleave<T>(T[] values, int offset) where T : unmanaged
        {
            for (int i = 0; i < Math.Min(values.Length, positions.Length); i++)
                MemoryMarshal.Write(vertices.AsSpan(i * stride + offset), in values[i]);
        }
    }
}
