using Engine.Application;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A custom step in a camera's rendering, added by a <see cref="RenderFeature"/>. Exceptions from its hooks are logged.</summary>
public abstract class RenderPass
{
    private (Target Color, Target Depth, ClearParts Clears, Color ClearColor) target;

    /// <summary>When the pass runs. Values between the named events are allowed.</summary>
    public PassEvent Event { get; set; } = PassEvent.AfterOpaques;
    /// <summary>The name shown in graphics debuggers.</summary>
    public string Label { get; set; } = "";

    /// <summary>Redirects the pass from the camera's target to another. Reset for each camera: call it in CameraSetup or Configure.</summary>
    public void SetTarget(Target color, Target depth = default) => (target.Color, target.Depth) = (color, depth);

    /// <summary>Sets what is cleared before the pass draws. Reset for each camera: call it in CameraSetup or Configure.</summary>
    public void SetClear(ClearParts parts, Color color = default) => (target.Clears, target.ClearColor) = (parts, color);

    /// <summary>Called for all passes before the camera draws anything.</summary>
    protected virtual void CameraSetup(CommandList commands, FrameData frame) { }
    /// <summary>Called just before <see cref="Execute"/>; the last chance to call <see cref="SetTarget"/> and <see cref="SetClear"/>.</summary>
    protected virtual void Configure(CommandList commands, TextureInfo camera) { }
    /// <summary>Does the pass's drawing, with its render target already bound and cleared.</summary>
    protected virtual void Execute(RenderContext context, FrameData frame) { }
    /// <summary>Called when the camera has finished rendering.</summary>
    protected virtual void CameraCleanup(CommandList commands) { }
    /// <summary>Called for each camera, after <see cref="CameraCleanup"/> of all its passes.</summary>
    protected virtual void FrameCleanup(CommandList commands) { }

    internal void ResetTarget() => target = default;

    internal void SetUp(CommandList commands, FrameData frame) => CameraSetup(commands, frame);

    internal void Prepare(CommandList commands, TextureInfo camera) => Configure(commands, camera);

    /// <summary>Binds the pass's render target, or the camera's if it has set none, and clears it as requested.</summary>
    internal void BindTarget(CameraRenderer cameraRenderer)
    {
        if (target.Color.IsUnset && target.Depth.IsUnset)
        {
            cameraRenderer.BindTarget();
        }
        else
        {
            var (colorTexture, depthTexture) = Module<RenderLists>.Current.TemporaryTargets.Resolve(target.Color, target.Depth);
            cameraRenderer.BindTarget(colorTexture, depthTexture);
        }

        Module<GraphicsState>.Current.DrawContext!.Clear((target.Clears & ClearParts.Color) != 0 ? target.ClearColor : null, (target.Clears & ClearParts.Depth) != 0);
    }

    internal void Run(RenderContext context, FrameData frame) => Execute(context, frame);

    internal void CleanCamera(CommandList commands) => CameraCleanup(commands);

    internal void CleanFrame(CommandList commands) => FrameCleanup(commands);
}

/// <summary>The points in a camera's rendering at which passes run, in ascending order.</summary>
public enum PassEvent
{
    /// <summary>Before all other passes.</summary>
    Start = 0,
    /// <summary>After the shadow maps are rendered.</summary>
    AfterShadows = 100,
    /// <summary>Before the opaque objects.</summary>
    BeforeOpaques = 250,
    /// <summary>After the opaque objects.</summary>
    AfterOpaques = 300,
    /// <summary>After the background.</summary>
    AfterSky = 400,
    /// <summary>Before the transparent objects.</summary>
    BeforeTransparents = 450,
    /// <summary>After the transparent objects.</summary>
    AfterTransparents = 500,
    /// <summary>After all other passes, but before the camera's image effects.</summary>
    AfterRendering = 1000,
}
