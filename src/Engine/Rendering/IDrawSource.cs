namespace Engine.Rendering;

/// <summary>Draws among what cameras draw, or on the screen after them. It enters itself into <see cref="RenderLists.Sources"/>.</summary>
internal interface IDrawSource
{
    /// <summary>A camera is about to draw: adds what belongs into its sorted list of transparent things.</summary>
    void AddTo(Camera camera, DrawList list);

    /// <summary>All cameras have drawn: adds what covers the screen. The world is then the screen in pixels.</summary>
    void AddOverlays(DrawList list);
}
