namespace Engine.Graphics;

/// <summary>The fixed-function state of a shader pass: blending, culling, depth test and write masks.</summary>
internal readonly record struct PassState(Blend Blend, Cull Cull, DepthTest Depth, bool WritesDepth, bool WritesColor);

/// <summary>How a fragment's colour is combined with the render target's.</summary>
internal enum Blend
{
    Off,
    Alpha,
    Premultiplied,
    Add,
    Multiply,
}

/// <summary>Which triangle faces are culled.</summary>
internal enum Cull
{
    Back,
    Front,
    Off,
}

/// <summary>The comparison that a fragment's depth must pass.</summary>
internal enum DepthTest
{
    LessEqual,
    Less,
    Equal,
    Greater,
    Always,
}
