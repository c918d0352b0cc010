using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Collects the passes that render features add for one camera.</summary>
public sealed class PassList
{
    private RenderFeature? feature;

    internal PassList() { }

    internal List<(RenderPass Pass, RenderFeature Feature)> Passes { get; } = [];

    internal LayerSet Reserved { get; private set; }

    /// <summary>Adds a pass; one added twice runs twice. Only for <see cref="RenderFeature.Collect"/>: throws at other times.</summary>
    public void Add(RenderPass pass)
    {
        ArgumentNullException.ThrowIfNull(pass);
        Passes.Add((pass, feature ?? throw new InvalidOperationException("Passes can be added only while a render feature collects them.")));
    }

    /// <summary>Keeps the transparent renderers of these layers out of the camera's own list, because a pass will draw them.</summary>
    public void ReserveTransparents(LayerSet layers) => Reserved = new(Reserved.Bits | layers.Bits);

    internal void Collect(RenderFeature feature, FrameData frame)
    {
        this.feature = feature;
        try
        {
            feature.CollectPasses(this, frame);
        }
        finally
        {
            this.feature = null;
        }
    }

    internal void Clear()
    {
        Passes.Clear();
        Reserved = default;
    }
}
