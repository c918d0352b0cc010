using Engine.Graphics;
using Engine.Rendering;

namespace Outpost;

/// <summary>Adds the passes that have no feature of their own: the depth pre-pass, and the overdraw view for a scene-view camera.</summary>
public sealed class ExtraPassFeature : RenderFeature
{
    private readonly DrawPreZPass depthPass = new(new());
    private RenderPass[] overdrawPasses = [];

    public bool DrawsDepthFirst { get; set; }

    protected override void Create()
    {
        Shader shader = Shader.Find("Stage/Overdraw")!;
        overdrawPasses =
        [
            new OverDrawPreviewPass("Count overdraw", (0, 5000), shader, PassEvent.AfterTransparents, isOpaque: true),
            new OverDrawPreviewPass("Show overdraw", (0, 5000), shader, PassEvent.AfterRendering, isOpaque: false),
        ];
    }

    protected override void Collect(PassList passes, FrameData frame)
    {
        if (DrawsDepthFirst)
            passes.Add(depthPass);
        if (frame.Camera.Kind != CameraKind.SceneView)
            return;
        foreach (RenderPass pass in overdrawPasses)
            passes.Add(pass);
    }
}
