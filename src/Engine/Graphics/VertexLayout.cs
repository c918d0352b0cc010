namespace Engine.Graphics;

/// <summary>The layout of an interleaved vertex buffer.</summary>
/// <param name="Stride">Bytes from one vertex to the next.</param>
/// <param name="Elements">The attributes in the buffer. Shaders read a missing one as zero, and a missing colour as white.</param>
internal sealed record VertexLayout(int Stride, params VertexElement[] Elements);

/// <summary>One attribute of a vertex layout, with its byte offset from the start of the vertex.</summary>
internal readonly record struct VertexElement(VertexAttribute Attribute, VertexFormat Format, int Offset);

/// <summary>The vertex attribute locations; shaders name them "aPosition" and so on.</summary>
internal enum VertexAttribute
{
    Position,
    Normal,
    Tangent,
    Color,
    Uv0,
    Uv1,
    Uv2,
    Uv3,
    Bones,
    Weights,
    /// <summary>The instance matrix, which takes four locations.</summary>
    Place,
    Instance0 = Place + 4,
    Instance1,
}

/// <summary>The data type of a vertex attribute.</summary>
internal enum VertexFormat
{
    Float2,
    Float3,
    Float4,
    /// <summary>Four bytes, normalized to 0 to 1.</summary>
    Color32,
    /// <summary>Four unsigned 16-bit integers, not normalized.</summary>
    UShort4,
}
