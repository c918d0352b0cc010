namespace Engine.Rendering;

/// <summary>Draws renderers inside a pass.</summary>
public sealed class RenderContext
{
    private readonly CameraPicture picture;

    internal RenderContext(CameraPicture picture) => this.picture = picture;

    /// <summary>Finds the renderers inside a space.</summary>
    public CullResult Cull(in Culling culling)
    {
        var found = new CullResult();
        picture.Find(culling, found);
        return found;
    }

    /// <summary>Draws those that pass a filter.</summary>
    public void Draw(CullResult list, in DrawSettings settings, in DrawFilter filter)
    {
        ArgumentNullException.ThrowIfNull(list);
        picture.DrawRenderers(list, settings, filter);
    }
}
