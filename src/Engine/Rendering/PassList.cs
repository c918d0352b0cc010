using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Collects the passes that render features add for one camera.</summary>
public sealed class PassList
{
    internal PassList() { }

    internal List<RenderPass> Passes { get; } = [];

    internal LayerSet Reserved { get; private set; }

    /// <summary>Adds a pass; one added twice runs twice. Only for <see cref="RenderFeature.Collect"/>.</summary>
    public void Add(RenderPass pass)
    {
        ArgumentNullException.ThrowIfNull(pass);
        Passes.Add(pass);
    }

    /// <summary>Keeps the transparent renderers of these layers out of the camera's own list, because a pass will draw them.</summary>
    public void ReserveTransparents(LayerSet layers) => Reserved = new(Reserved.Bits | layers.Bits);

    internal void Clear()
    {
        Passes.Clear();
        Reserved = default;
    }
}
