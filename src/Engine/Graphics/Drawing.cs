using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>Immediate drawing that needs no scene objects.</summary>
public static class Drawing
{
    /// <summary>Draws a texture over a whole render target, or over the screen when that is null. The shader reads it as "_SourceTex".</summary>
    public static void Blit(Texture source, TargetTexture? target, Material? material = null, int pass = 0)
    {
        ArgumentNullException.ThrowIfNull(source);
        GraphicsState graphics = Module<GraphicsState>.Current;
        graphics.DrawContext?.Blit(source, target.OrNull() ?? graphics.Surface, material, pass);
    }

    /// <summary>Queues a mesh for this frame only, in every camera that shows the layer.</summary>
    public static void DrawMesh(Mesh mesh, Matrix4 place, Material material, int layer = 0)
    {
        ArgumentNullException.ThrowIfNull(mesh);
        ArgumentNullException.ThrowIfNull(material);
        Module<FrameMeshes>.Current.Add(mesh, place, material, layer);
    }

    /// <summary>
    /// Draws a mesh once per matrix in this frame, neither casting nor receiving shadows.
    /// The list is uploaded again only when <paramref name="version"/> changes.
    /// </summary>
    public static void DrawInstanced(Mesh mesh, Material material, List<Matrix4> places, int layer, int version)
    {
        ArgumentNullException.ThrowIfNull(mesh);
        ArgumentNullException.ThrowIfNull(material);
        ArgumentNullException.ThrowIfNull(places);
        Module<FrameMeshes>.Current.Add(mesh, material, places, layer, version);
    }

    /// <summary>Draws a thin world-space line for the given time; 0 means this frame only.</summary>
    public static void DrawLine(Vector3 a, Vector3 b, Color color, float seconds = 0) =>
        Module<FrameMeshes>.Current.AddLine(a, b, color.To32(), seconds);

    /// <summary>Saves the screen as a PNG file at the end of this frame. A write error is logged.</summary>
    public static void Capture(string pngPath)
    {
        ArgumentException.ThrowIfNullOrEmpty(pngPath);
        Module<GraphicsState>.Current.CaptureLater(pngPath);
    }
}
