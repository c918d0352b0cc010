using Engine.Graphics;
using Engine.Rendering;

/// <summary>Copies every camera's colour, after the transparent objects, into "_LumekGrabTex": 2560 × 1440 whatever the camera's size.</summary>
public sealed class LumekGrab : RenderFeature
{
    private readonly CustomRenderPass pass = new() { Event = PassEvent.AfterTransparents, Label = "LumekPass" };

    protected override void Collect(PassList passes, FrameData frame) => passes.Add(pass);

    protected override void OnDisabled() => Shader.SetGlobal(CustomRenderPass.rt_ID, (Texture?)null);

    internal sealed class CustomRenderPass : RenderPass
    {
        public const string rt_name = "_LumekGrabTex";

        public static readonly int rt_ID = Shader.Property(rt_name);

        protected override void CameraSetup(CommandList commands, FrameData frame)
        {
            commands.RentTarget(rt_ID, new() { Width = 2560, Height = 1440, Format = PixelFormat.Rgba16Float });
            SetTarget(Target.Named(rt_ID));
            SetClear(ClearParts.Color, Color.Black);
        }

        protected override void Execute(RenderContext context, FrameData frame)
        {
            CommandList commands = CommandList.Rent(Label);
            commands.Blit(frame.CameraColor, Target.Named(rt_ID));
            commands.Execute();
            commands.GiveBack();
        }

        protected override void CameraCleanup(CommandList commands) => commands.GiveBackTarget(rt_ID);
    }
}
