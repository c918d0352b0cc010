/*
 * Create builds two passes from the settings, and Collect queues the enabled ones for a frame. The
 * grab pass rents a reduced target under the global texture name, copies the camera's colour into
 * it, and can blur it by way of a second target. The render pass then draws the chosen layers,
 * whose shaders can read the copy by that name. This works only while the render pass has the
 * later event.
 */
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>Copies the camera's colour after the transparent objects, then draws the renderers of some layers, which can sample that copy.</summary>
public sealed class AfterTransparentRender : RenderFeature
{
    public Settings settings = new();

    private GrabTransparentPass grabPass = null!;
    private AfterTransparentRenderPass renderPass = null!;

    protected override void Create()
    {
        // The events and the texture name are taken once here, so a later change shows only after
        // Create runs again; the blur and down-sampling settings are read as the pass runs.
        grabPass = new(settings) { Event = settings.grabPassEvent + settings.grabPassEventOffset, Label = "GrabTransparentPass" };
        renderPass = new(settings.layer) { Event = settings.renderPassEvent + settings.renderPassEventOffset };
    }

    protected override void Collect(PassList passes, FrameData frame)
    {
        if (settings.enableGrabPass)
            passes.Add(grabPass);
        // Returning before the reservation leaves these layers to the camera's own transparent
        // pass.
        if (!settings.enableRenderPass)
            return;
        passes.Add(renderPass);
        // Keep these layers out of the camera's transparent pass, or an effect would appear in the copy that it samples.
        passes.ReserveTransparents(renderPass.Layers);
    }

    protected override void OnDisabled() => Shader.SetGlobal(Shader.Property(settings.opaqueTextureName), (Texture?)null);

    [Stored]
    public sealed class Settings
    {
        public bool enableGrabPass = true;
        public PassEvent grabPassEvent = PassEvent.AfterTransparents;
        public int grabPassEventOffset;
        public string opaqueTextureName = "_CameraOpaqueTexture";

        /// <summary>The copy has the camera's size shifted right by this many bits.</summary>
        public int opaqueTextureDownSample = 3;
        public bool applyBlur;
        public float blurScale = 0.5f;
        public bool enableRenderPass = true;
        public PassEvent renderPassEvent = PassEvent.AfterTransparents;
        /// <summary>
        /// At 1 the drawing comes one step after the copy, because both start from the same event;
        /// an earlier sum than the copy's would draw before the copy is made.
        /// </summary>
        public int renderPassEventOffset = 1;

        /// <summary>The layers that are drawn after the copy; empty by default.</summary>
        public LayerSet layer;
    }

    internal sealed class GrabTransparentPass(Settings settings) : RenderPass
    {
        private static readonly int blurTextureId = Shader.Property("_BlurTex"), scaleId = Shader.Property("_Scale");

        private readonly int copyId = Shader.Property(settings.opaqueTextureName);
        private Material? blurMaterial;

        protected override void Configure(CommandList commands, TextureInfo camera)
        {
            // The material is made on first use. While the shader is not found, each Configure
            // tries again and the copy stays unblurred.
            if (settings.applyBlur && blurMaterial == null && Shader.Find("Hidden/GaussianBlur") is { } shader)
                blurMaterial = new(shader);
            int shift = settings.opaqueTextureDownSample & 31;
            // With a shift of 3, a camera of 1920x1080 gives 240x135. The minimum of 1 keeps a
            // large shift from giving an empty target.
            var size = new TextureInfo { Width = Math.Max(1, camera.Width >> shift), Height = Math.Max(1, camera.Height >> shift) };
            commands.RentTarget(copyId, size with { DepthBits = camera.DepthBits });
            // Rented even without blur, since FrameCleanup gives back both targets
            // unconditionally.
            commands.RentTarget(blurTextureId, size);
        }

        protected override void Execute(RenderContext context, FrameData frame)
        {
            CommandList commands = CommandList.Rent(Label);
            commands.Blit(frame.CameraColor, Target.Named(copyId));
            if (settings.applyBlur && blurMaterial != null)
            {
                blurMaterial.Set(scaleId, settings.blurScale);
                commands.Blit(Target.Named(copyId), Target.Named(blurTextureId), blurMaterial, pass: 1);
                // The second step writes back into the copy, so shaders read the same name with or
                // without blur.
                commands.Blit(Target.Named(blurTextureId), Target.Named(copyId), blurMaterial, pass: 2);
            }

            commands.Execute();
            commands.GiveBack();
        }

        protected override void FrameCleanup(CommandList commands)
        {
            commands.GiveBackTarget(copyId);
            commands.GiveBackTarget(blurTextureId);
        }
    }

    internal sealed class AfterTransparentRenderPass(LayerSet layers) : RenderPass
    {
        public LayerSet Layers => layers;

        protected override void Execute(RenderContext context, FrameData frame)
        {
            var drawing = new DrawSettings("SRPDefaultUnlit", SortOrder.Transparent);
            // The constructor's tag takes index 0, so further tags start at 1.
            drawing.SetTag(1, "UniversalForward");
            drawing.SetTag(2, "UniversalForwardOnly");
            context.Draw(frame.Culled, drawing, new() { QueueMax = int.MaxValue, Layers = layers });
        }
    }
}
