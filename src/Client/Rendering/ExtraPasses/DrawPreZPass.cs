using Engine.Rendering;
using Engine.Scene;

/// <summary>A depth pre-pass: draws the "PreZ" shader pass of the chosen renderers. A game adds it from a render feature of its own.</summary>
public sealed class DrawPreZPass : RenderPass
{
    public const string shaderTagIdName = "PreZ";
    public const string profilingSamplerName = "DrawPrezPass";

    private readonly DrawFilter filter;

    public DrawPreZPass(Settings settings)
    {
        Event = settings.renderPassEvent;
        Label = profilingSamplerName;
        filter = DrawFilter.Between(settings.overlayQueueMin, settings.overlayQueueMax) with { Layers = settings.overRenderLayer };
    }

    protected override void Execute(RenderContext context, FrameData frame) => context.Draw(frame.Culled, new(shaderTagIdName, frame.OpaqueOrder), filter);

    [Stored]
    public sealed class Settings
    {
        public PassEvent renderPassEvent = PassEvent.BeforeOpaques;
        public LayerSet overRenderLayer = LayerSet.All;

        /// <summary>The ends of the queue range, in either order.</summary>
        public int overlayQueueMin, overlayQueueMax = 5000;
    }
}
