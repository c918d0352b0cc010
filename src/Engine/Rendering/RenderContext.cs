namespace Engine.Rendering;

/// <summary>Lets a render pass cull and draw renderers.</summary>
public sealed class RenderContext
{
    private readonly CameraRenderer cameraRenderer;
    private readonly List<CullResult> results = [];
    private int used;

    internal RenderContext(CameraRenderer cameraRenderer) => this.cameraRenderer = cameraRenderer;

    /// <summary>Finds the renderers inside a frustum. The result is pooled and valid until the camera has finished.</summary>
    public CullResult Cull(in Culling culling)
    {
        if (used == results.Count)
            results.Add(new());
        CullResult found = results[used++];
        cameraRenderer.Cull(culling, found);
        return found;
    }

    /// <summary>Immediately draws the culled renderers that match the filter into the current render target.</summary>
    public void Draw(CullResult list, in DrawSettings settings, in DrawFilter filter)
    {
        ArgumentNullException.ThrowIfNull(list);
        cameraRenderer.DrawRenderers(list, settings, filter);
    }

    internal void Reset()
    {
        while (used > 0)
            results[--used].Renderers.Clear();
    }
}
