namespace Engine.Rendering;

/// <summary>The space in which renderers are looked for: six planes whose normals point inwards.</summary>
public struct Culling
{
    /// <summary>Replaces one plane: left, right, bottom, top, near, far.</summary>
    public void SetPlane(int index, Plane plane) { }
}

/// <summary>Renderers that were found in a space.</summary>
public sealed class CullResult
{
    internal CullResult() { }
}
