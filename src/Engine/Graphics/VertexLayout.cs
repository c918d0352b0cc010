namespace Engine.Graphics;

/// <summary>Where the parts of a vertex stand in a buffer.</summary>
/// <param name="Stride">Bytes from one vertex to the next.</param>
/// <param name="Parts">The attributes that the buffer has; shaders read zero for others, and white as colour.</param>
internal sealed record VertexLayout(int Stride, params VertexPart[] Parts);

/// <summary>One attribute.</summary>
/// <param name="Attribute">Which.</param>
/// <param name="Form">How it is written.</param>
/// <param name="Offset">Bytes from the start of the vertex.</param>
internal readonly record struct VertexPart(VertexAttribute Attribute, VertexForm Form, int Offset);

/// <summary>The attributes of a vertex; shaders call them "aPosition" and so on.</summary>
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
    /// <summary>A matrix: it takes four numbers.</summary>
    Place,
    Instance0 = Place + 4,
    Instance1,
}

/// <summary>How an attribute is written.</summary>
internal enum VertexForm
{
    Float2,
    Float3,
    Float4,
    /// <summary>Four bytes read as 0 to 1.</summary>
    Color32,
    /// <summary>Four 16-bit numbers read as they are.</summary>
    Number4,
}
