using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Renders a rigid mesh at the object's transform.</summary>
public sealed class DrawnMesh : Renderer
{
    public Mesh? Mesh { get; set; }

    /// <summary>Local bounds to cull by instead of the mesh's, for shaders that move the vertices.</summary>
    public Box? CustomBounds { get; set; }

    private protected override Box? LocalBounds => Mesh.OrNull() is { } mesh ? CustomBounds ?? mesh.Bounds : null;

    internal override bool TryGetDrawItem(in CameraView view, out DrawItem item)
    {
        if (Mesh.OrNull() is not { Geometry: { } geometry } mesh)
        {
            item = default;
            return false;
        }

        item = new() { Geometry = geometry, Material = null!, IndexCount = mesh.Triangles.Length, Matrix = Transform.LocalToWorld };
        return true;
    }
}
