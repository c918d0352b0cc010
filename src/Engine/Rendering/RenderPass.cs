using Engine.Application;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A step of a camera's picture.</summary>
public abstract class RenderPass
{
    private Target color, depth;
    private ClearParts clears;
    private Color clearColor;

    /// <summary>When it runs; numbers between the named ones count too.</summary>
    public PassEvent Event { get; set; } = PassEvent.AfterOpaques;
    /// <summary>Its name in graphics tools.</summary>
    public string Label { get; set; } = "";

    /// <summary>Where it draws instead of into the camera's picture; holds for this picture.</summary>
    public void SetTarget(Target color, Target depth = default) => (this.color, this.depth) = (color, depth);

    /// <summary>What is cleared before it draws; holds for this picture.</summary>
    public void SetClear(ClearParts parts, Color color = default) => (clears, clearColor) = (parts, color);

    /// <summary>Before anything of the picture is drawn.</summary>
    protected virtual void CameraSetup(CommandList commands, FrameData frame) { }
    /// <summary>Just before it draws: the last moment to set target and clearing.</summary>
    protected virtual void Configure(CommandList commands, TextureInfo camera) { }
    /// <summary>Draws.</summary>
    protected virtual void Execute(RenderContext context, FrameData frame) { }
    /// <summary>The picture is complete.</summary>
    protected virtual void CameraCleanup(CommandList commands) { }
    /// <summary>After the cleaning up of all passes.</summary>
    protected virtual void FrameCleanup(CommandList commands) { }

    internal void Forget()
    {
        color = depth = default;
        clears = ClearParts.None;
    }

    internal void SetUp(CommandList commands, FrameData frame) => CameraSetup(commands, frame);

    internal void Prepare(CommandList commands, TextureInfo camera) => Configure(commands, camera);

    /// <summary>Sets its target, else the camera's, and clears it.</summary>
    internal void Aim(CameraRenderer picture)
    {
        if (color.IsUnset && depth.IsUnset)
        {
            picture.Aim();
        }
        else
        {
            var (colorTexture, depthTexture) = Module<RenderLists>.Current.Names.Resolve(color, depth);
            picture.Aim(colorTexture, depthTexture);
        }

        Module<GraphicsState>.Current.Painter!.Clear((clears & ClearParts.Color) != 0 ? clearColor : null, (clears & ClearParts.Depth) != 0);
    }

    internal void Run(RenderContext context, FrameData frame) => Execute(context, frame);

    internal void CleanCamera(CommandList commands) => CameraCleanup(commands);

    internal void CleanFrame(CommandList commands) => FrameCleanup(commands);
}

/// <summary>Moments of a camera's picture, as plain numbers.</summary>
public enum PassEvent
{
    /// <summary>Before everything.</summary>
    Start = 0,
    /// <summary>When shadows are drawn.</summary>
    AfterShadows = 100,
    /// <summary>Before what is opaque.</summary>
    BeforeOpaques = 250,
    /// <summary>After what is opaque.</summary>
    AfterOpaques = 300,
    /// <summary>After the background.</summary>
    AfterSky = 400,
    /// <summary>Before what is transparent.</summary>
    BeforeTransparents = 450,
    /// <summary>After what is transparent.</summary>
    AfterTransparents = 500,
    /// <summary>After everything.</summary>
    AfterRendering = 1000,
}
