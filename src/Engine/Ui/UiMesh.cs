using Engine.Graphics;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>What a canvas draws for an object.</summary>
[OnePerObject]
public sealed class UiMesh : Component
{
    /// <summary>How it is drawn.</summary>
    public Material? Material { get; set; }
    /// <summary>What is drawn.</summary>
    public Texture? Texture { get; set; }

    /// <summary>Hands over a mesh; null draws nothing.</summary>
    public void SetMesh(Mesh? mesh) { }
}
