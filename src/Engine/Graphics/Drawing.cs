using Engine.Application;

namespace Engine.Graphics;

/// <summary>Draws without objects in the scene.</summary>
public static class Drawing
{
    /// <summary>Draws a picture over a whole target, null is the screen; the shader reads it as "_SourceTex".</summary>
    public static void Blit(Texture source, TargetTexture? target, Material? material = null, int pass = 0)
    {
        ArgumentNullException.ThrowIfNull(source);
        GraphicsState graphics = Module<GraphicsState>.Current;
        graphics.Painter?.Blit(source, target != null ? target : graphics.Surface, material, pass);
    }

    /// <summary>A mesh for this frame, in every camera that shows the layer.</summary>
    public static void DrawMesh(Mesh mesh, Matrix4 place, Material material, int layer = 0)
    {
        ArgumentNullException.ThrowIfNull(mesh);
        ArgumentNullException.ThrowIfNull(material);
        Module<FrameMeshes>.Current.Add(mesh, place, material, layer);
    }

    /// <summary>Draws a mesh once per matrix in this frame, neither casting nor receiving shadows. A list is uploaded again only when its version changes.</summary>
    public static void DrawInstanced(Mesh mesh, Material material, List<Matrix4> places, int layer, int version)
    {
        ArgumentNullException.ThrowIfNull(mesh);
        ArgumentNullException.ThrowIfNull(material);
        ArgumentNullException.ThrowIfNull(places);
        Module<FrameMeshes>.Current.Add(mesh, material, places, layer, version);
    }

    /// <summary>A thin line, for a time or just this frame.</summary>
    public static void DrawLine(Vector3 a, Vector3 b, Color color, float seconds = 0) =>
        Module<FrameMeshes>.Current.AddLine(a, b, color.To32(), seconds);

    /// <summary>Saves the picture of this frame when it is complete.</summary>
    public static void Capture(string pngPath)
    {
        ArgumentException.ThrowIfNullOrEmpty(pngPath);
        Module<GraphicsState>.Current.CaptureLater(pngPath);
    }
}
