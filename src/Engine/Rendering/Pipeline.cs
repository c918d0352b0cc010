using Engine.Scene;

namespace Engine.Rendering;

/// <summary>The features that add passes to a camera's picture.</summary>
public sealed class Pipeline : EngineObject
{
    internal Pipeline(RenderFeature[] features) => Features = features;

    /// <summary>They, in the file's order.</summary>
    public IReadOnlyList<RenderFeature> Features { get; }
}
