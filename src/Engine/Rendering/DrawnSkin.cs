using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>A mesh that bends with bones.</summary>
public sealed class DrawnSkin : Renderer
{
    private Transform?[] bones = [];

    /// <summary>What is drawn.</summary>
    public Mesh? Mesh { get; set; }
    /// <summary>The bone that the bounds follow.</summary>
    public Transform? RootBone { get; set; }
    /// <summary>The bones in the mesh's order; an empty entry counts as the root bone.</summary>
    public Transform?[] Bones { get => bones; set => bones = value ?? []; }
}
