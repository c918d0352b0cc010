using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A mesh that stands where its object is.</summary>
public sealed class DrawnMesh : Renderer
{
    /// <summary>What is drawn.</summary>
    public Mesh? Mesh { get; set; }
}
