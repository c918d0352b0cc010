using Engine.Text;

namespace Engine.Ui;

/// <summary>The vertices and triangles of a graphic's mesh while it is being built.</summary>
public sealed class VertexBuffer
{
    private UiVertex[] vertices = new UiVertex[64];
    private int[] triangles = new int[96];
    private int indexCount;

    /// <summary>The number of vertices.</summary>
    public int Count { get; private set; }

    /// <summary>The vertex at an index; throws if the index is out of range.</summary>
    public UiVertex this[int i]
    {
        get => vertices[Checked(i)];
        set => vertices[Checked(i)] = value;
    }

    /// <summary>Removes all vertices and triangles.</summary>
    public void Clear() => Count = indexCount = 0;

    /// <summary>Adds a vertex and returns its index.</summary>
    public int Add(UiVertex v)
    {
        if (Count == vertices.Length)
            Array.Resize(ref vertices, Count * 2);
        vertices[Count] = v;
        return Count++;
    }

    /// <summary>Adds a triangle from the indices of three vertices that were already added.</summary>
    public void AddTriangle(int a, int b, int c)
    {
        if (indexCount + 3 > triangles.Length)
            Array.Resize(ref triangles, triangles.Length * 2);
        triangles[indexCount++] = Checked(a);
        triangles[indexCount++] = Checked(b);
        triangles[indexCount++] = Checked(c);
    }

    /// <summary>Adds four vertices (top left, top right, bottom right, bottom left) and their two triangles.</summary>
    public void AddQuad(ReadOnlySpan<UiVertex> four)
    {
        int first = Add(four[0]);
        Add(four[1]);
        Add(four[2]);
        Add(four[3]);
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first + 2, first + 3, first);
    }

    /// <summary>Replaces the list's contents with three vertices per triangle.</summary>
    public void ReadTriangles(List<UiVertex> into)
    {
        ArgumentNullException.ThrowIfNull(into);
        into.Clear();
        foreach (int corner in Triangles)
            into.Add(vertices[corner]);
    }

    /// <summary>Adds one triangle for every three vertices of the list.</summary>
    public void AddTriangles(List<UiVertex> stream)
    {
        ArgumentNullException.ThrowIfNull(stream);
        for (int i = 0; i + 2 < stream.Count; i += 3)
        {
            int first = Add(stream[i]);
            Add(stream[i + 1]);
            Add(stream[i + 2]);
            AddTriangle(first, first + 1, first + 2);
        }
    }

    internal ReadOnlySpan<UiVertex> Vertices => vertices.AsSpan(0, Count);

    internal ReadOnlySpan<int> Triangles => triangles.AsSpan(0, indexCount);

    /// <summary>Adds an axis-aligned quad; uv holds the left, bottom, right and top texture coordinates.</summary>
    internal void AddArea(Rect area, Vector4 uv, Color32 color)
    {
        var corner = new UiVertex { Normal = -Vector3.UnitZ, Tangent = new(1, 0, 0, -1), Color = color };
        float right = area.X + area.Width, top = area.Y + area.Height;
        AddQuad([
            corner with { Position = new(area.X, top, 0), Uv0 = new(uv.X, uv.W) },
            corner with { Position = new(right, top, 0), Uv0 = new(uv.Z, uv.W) },
            corner with { Position = new(right, area.Y, 0), Uv0 = new(uv.Z, uv.Y) },
            corner with { Position = new(area.X, area.Y, 0), Uv0 = new(uv.X, uv.Y) },
        ]);
    }

    private int Checked(int i) => (uint)i < (uint)Count ? i : throw new ArgumentOutOfRangeException(nameof(i), i, $"The buffer has {Count} vertices.");
}
