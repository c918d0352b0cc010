using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;

/// <summary>
/// Draws a full-screen material, such as fog or clouds, over every camera of its pipeline. The material reads the scene's colour as "_BlitTexture"
/// and its depth as "_BlitDepth".
/// </summary>
public sealed class FogRenderFeature : RenderFeature
{
    // The text is garbled, and stays so: log searches match it exactly.
    private const string MissingMaterial = "\u00FB\uFFFD\uFFFD\uFFFD\u00F2\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD";

    /// <summary>Read once, when the pipeline is loaded. The default is before anything is drawn, so a pipeline must set it.</summary>
    public PassEvent renderPassEvent;
    public Material? passMaterial;

    private readonly MyRenderPass pass = new() { Label = "MyColorBuffer" };

    protected override void Create() => pass.Event = renderPassEvent;

    protected override void Collect(PassList passes, FrameData frame)
    {
        if (passMaterial == null)
        {
            Log.Error(MissingMaterial);
            return;
        }

        pass.Setup(passMaterial, 0);
        passes.Add(pass);
    }

    protected override void Dispose() => pass.Dispose();

    internal sealed class MyRenderPass : RenderPass, IDisposable
    {
        private static readonly int blitTextureId = Shader.Property("_BlitTexture"), blitDepthId = Shader.Property("_BlitDepth");

        private readonly TargetHandle colorCopy = TargetHandle.Named("CloudPassColor");
        private Material? material;
        private int passIndex;

        public void Setup(Material mat, int index)
        {
            material = mat;
            passIndex = index;
        }

        public void Dispose() => colorCopy.Release();

        protected override void Execute(RenderContext context, FrameData frame)
        {
            if (material == null || frame.Camera.Kind == CameraKind.Preview)
                return;
            colorCopy.Ensure(frame.CameraInfo with { DepthBits = 0, Filter = Filter.Point, Wrap = Wrap.Repeat });
            material.Set(blitTextureId, colorCopy.Texture);
            CommandList commands = CommandList.Rent(Label);
            commands.BlitUnfiltered(frame.CameraColor, colorCopy);
            // Without the depth buffer: a texture can't be drawn into and read at once.
            commands.SetTarget(frame.CameraColor, Target.None);
            commands.SetGlobal(blitDepthId, frame.CameraDepth);
            commands.DrawFullScreen(material, passIndex);
            commands.SetGlobal(blitDepthId, (Texture?)null);
            commands.Execute();
            commands.GiveBack();
        }
    }
}
