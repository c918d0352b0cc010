using Engine.Scene;

namespace Engine.Rendering;

/// <summary>All that draws: cameras, lights, renderers and other sources.</summary>
internal sealed class RenderLists
{
    public CreationList<Camera> Cameras { get; } = new();
    public CreationList<Light> Lights { get; } = new();
    public CreationList<Renderer> Renderers { get; } = new();

    /// <summary>Sources of draw calls that aren't renderers, as canvases.</summary>
    public List<IDrawSource> Sources { get; } = [];

    /// <summary>Draws a list on the screen as it is, as the debug UI does after everything else; its world is the screen in pixels.</summary>
    public void DrawOnScreen(DrawList list) { }
}
