using System.Runtime.CompilerServices;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>A culling frustum: six planes whose normals point inwards.</summary>
public struct Culling
{
    private SixPlanes planes;

    internal Culling(in Matrix4 projectionAndView, LayerSet layers)
    {
        Layers = layers;
        projectionAndView.FrustumPlanes(planes);
    }

    /// <summary>Replaces one plane. The indices 0 to 5 are left, right, bottom, top, near and far.</summary>
    public void SetPlane(int index, Plane plane) => planes[index] = plane;

    internal LayerSet Layers { get; }

    internal readonly bool Intersects(in Box box)
    {
        foreach (ref readonly Plane plane in planes)
        {
            float reach = Vector3.Dot(Vector3.Abs(plane.Normal), box.Extents);
            if (Vector3.Dot(plane.Normal, box.Center) + plane.D < -reach)
                return false;
        }

        return true;
    }

    [InlineArray(6)]
    private struct SixPlanes
    {
        private Plane first;
    }
}

/// <summary>The renderers that passed frustum culling.</summary>
public sealed class CullResult
{
    internal CullResult() { }

    internal List<Renderer> Renderers { get; } = [];
}
