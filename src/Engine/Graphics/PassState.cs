namespace Engine.Graphics;

/// <summary>How a pass's surface meets what is there.</summary>
internal readonly record struct PassState(Blend Blend, Cull Cull, DepthTest Depth, bool WritesDepth, bool WritesColor);

/// <summary>How colours mix.</summary>
internal enum Blend
{
    Off,
    Alpha,
    Premultiplied,
    Add,
    Multiply,
}

/// <summary>Which sides of triangles are left out.</summary>
internal enum Cull
{
    Back,
    Front,
    Off,
}

/// <summary>Which depth wins.</summary>
internal enum DepthTest
{
    LessEqual,
    Less,
    Equal,
    Greater,
    Always,
}
