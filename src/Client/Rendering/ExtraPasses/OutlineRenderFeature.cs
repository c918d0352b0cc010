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
        private static readonly int maskId = Shader.Property("_OutlineMask");

        private readonly DrawSettings drawing, masking;
        private readonly DrawFilter filter;

        public OutlineRenderPass(Material outlineMaterial, string profilerTag, LayerSet layers)
        {
            Label = profilerTag;
            drawing = new("UniversalForward", SortOrder.Opaque) { Override = outlineMaterial };
            masking = drawing with { Override = Shader.Find("Hidden/OutlineMask") is { } shader ? new(shader) : null };
            filter = DrawFilter.Opaque with { Layers = layers };
        }

        protected override void Configure(CommandList commands, TextureInfo camera) =>
            commands.RentTarget(maskId, new() { Width = camera.Width, Height = camera.Height, Format = PixelFormat.R8 });

        protected override void Execute(RenderContext context, FrameData frame)
        {
            CommandList commands = CommandList.Rent(Label);
            if (masking.Override != null)
            {
                commands.SetTarget(Target.Named(maskId), frame.CameraDepth);
                commands.ClearTarget(ClearParts.Color);
                commands.Flush();
                context.Draw(frame.Culled, masking, filter);
                commands.SetTarget(frame.CameraColor);
                commands.Flush();
            }

            context.Draw(frame.Culled, drawing, filter);
            // Without a mask, the shader's default keeps lines off all figures.
            commands.SetGlobal(maskId, (Texture?)null);
            commands.GiveBackTarget(maskId);
            commands.Execute();
            commands.GiveBack();
        }
    }
}
