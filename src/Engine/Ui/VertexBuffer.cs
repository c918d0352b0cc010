using Engine.Text;

namespace Engine.Ui;

/// <summary>Corners and triangles of a graphic that is being built.</summary>
public sealed class VertexBuffer
{
    /// <summary>The number of corners.</summary>
    public int Count => 0;

    /// <summary>One corner.</summary>
    public UiVertex this[int i] { get => default; set { } }

    /// <summary>Removes everything.</summary>
    public void Clear() { }

    /// <summary>Adds a corner and gives its number.</summary>
    public int Add(UiVertex v) => 0;

    /// <summary>Adds a triangle of three corners.</summary>
    public void AddTriangle(int a, int b, int c) { }

    /// <summary>Adds top left, top right, bottom right and bottom left, and their two triangles.</summary>
    public void AddQuad(ReadOnlySpan<UiVertex> four) { }

    /// <summary>Gives three corners for each triangle.</summary>
    public void ReadTriangles(List<UiVertex> into) { }

    /// <summary>Adds triangles of three corners each.</summary>
    public void AddTriangles(List<UiVertex> stream) { }
}
