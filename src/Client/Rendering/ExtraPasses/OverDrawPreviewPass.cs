using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>
/// An overdraw view for cameras of the kind <see cref="CameraKind.SceneView"/>. A pass at <see cref="PassEvent.AfterRendering"/> shows,
/// with the shader's last pass, what the passes at earlier events have counted with its first. A game adds them from a render feature of its own.
/// </summary>
public sealed class OverDrawPreviewPass : RenderPass
{
    private static readonly int overdrawId = Shader.Property("_overdraw"), overdrawTextureId = Shader.Property("_OverDrawTex");

    private readonly string profilerTag;
    private readonly DrawFilter filter;
    private readonly Material material;
    private readonly bool isOpaque;

    /// <summary>An opaque pass clears the overdraw target and sorts front to back. Throws without a shader.</summary>
    public OverDrawPreviewPass(string profilerTag, (int Min, int Max) renderQueueRange, Shader shader, PassEvent _event, bool isOpaque)
    {
        this.profilerTag = profilerTag;
        this.isOpaque = isOpaque;
        Event = _event;
        Label = "OverDrawPreviewPass";
        material = new(shader);
        filter = new() { QueueMin = renderQueueRange.Min, QueueMax = renderQueueRange.Max, Layers = new(Layers.Number("Everything")) };
    }

    /// <summary>The target given to <see cref="Setup"/>. The pass itself draws into "_overdraw" or the camera's target.</summary>
    public Target m_ColorDescriptor { get; private set; }

    private bool ShowsResult => Event == PassEvent.AfterRendering;

    public void Setup(Target color) => m_ColorDescriptor = color;

    protected override void Configure(CommandList commands, TextureInfo camera)
    {
        if (ShowsResult)
            return;
        commands.RentTarget(overdrawId, camera);
        SetTarget(Target.Named(overdrawId));
    }

    protected override void Execute(RenderContext context, FrameData frame)
    {
        if (frame.Camera.Kind != CameraKind.SceneView)
            return;
        CommandList commands = CommandList.Rent(profilerTag);
        if (ShowsResult)
            Show(commands);
        else
            Count(commands, context, frame);
        commands.GiveBack();
    }

    private void Show(CommandList commands)
    {
        commands.SetGlobal(overdrawTextureId, Target.Named(overdrawId));
        commands.DrawFullScreen(material, material.PassCount - 1);
        commands.Execute();
    }

    private void Count(CommandList commands, RenderContext context, FrameData frame)
    {
        if (isOpaque)
            commands.ClearTarget(ClearParts.Color | ClearParts.Depth, Color.Black);
        commands.Execute();

        var drawing = new DrawSettings("UniversalForward", isOpaque ? frame.OpaqueOrder : SortOrder.Transparent) { Override = material };
        drawing.SetTag(1, "LightweightForward");
        drawing.SetTag(2, "SRPDefaultUnlit");
        context.Draw(frame.Culled, drawing, filter);
    }
}
