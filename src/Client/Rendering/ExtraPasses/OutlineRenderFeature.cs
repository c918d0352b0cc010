using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>Draws the opaque renderers of some layers once more with an outline material. The settings are read once, when the pipeline is loaded.</summary>
public sealed class OutlineRenderFeature : RenderFeature
{
    public OutlineSettings settings = new();

    private OutlineRenderPass? outlinePass;

    protected override void Create()
    {
        if (settings.outlineMaterial == null)
            Log.Error("Outline material is not assigned in the render feature settings.");
        else
            outlinePass = new(settings.outlineMaterial, "Outline Pass", settings.outlineLayerMask) { Event = PassEvent.AfterOpaques };
    }

    protected override void Collect(PassList passes, FrameData frame)
    {
        if (settings.outlineMaterial != null && outlinePass != null)
            passes.Add(outlinePass);
    }

    [Stored]
    public sealed class OutlineSettings
    {
        public Material? outlineMaterial;
        public LayerSet outlineLayerMask;
    }

    public sealed class OutlineRenderPass : RenderPass
    {
        private readonly DrawSettings drawing;
        private readonly DrawFilter filter;

        public OutlineRenderPass(Material outlineMaterial, string profilerTag, LayerSet layers)
        {
            Label = profilerTag;
            drawing = new("UniversalForward", SortOrder.Opaque) { Override = outlineMaterial };
            filter = DrawFilter.Opaque with { Layers = layers };
        }

        protected override void Execute(RenderContext context, FrameData frame) => context.Draw(frame.Culled, drawing, filter);
    }
}
