namespace Engine.Rendering;

/// <summary>A step of a camera's picture.</summary>
public abstract class RenderPass
{
    /// <summary>When it runs; numbers between the named ones count too.</summary>
    public PassEvent Event { get; set; } = PassEvent.AfterOpaques;
    /// <summary>Its name in graphics tools.</summary>
    public string Label { get; set; } = "";

    /// <summary>Where it draws instead of into the camera's picture.</summary>
    public void SetTarget(Target color, Target depth = default) { }
    /// <summary>What is cleared before it draws.</summary>
    public void SetClear(ClearParts parts, Color color = default) { }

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
