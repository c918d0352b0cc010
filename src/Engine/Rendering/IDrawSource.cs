namespace Engine.Rendering;

/// <summary>Supplies draw calls without being a renderer, like a canvas. It registers itself in <see cref="RenderLists.Sources"/>.</summary>
internal interface IDrawSource
{
    /// <summary>Adds draw calls to a camera's list of transparent objects, before that is sorted.</summary>
    void AddTo(Camera camera, DrawList list);

    /// <summary>Adds the screen overlays that are drawn after all cameras, in pixel coordinates.</summary>
    void AddOverlays(DrawList list);
}
