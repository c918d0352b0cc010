using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;

/// <summary>
/// Blurs a screenshot once per request, for the background of dialogs. Call <see cref="SetScreenShot"/>, set <see cref="EnableCapture"/>,
/// and draw with <see cref="frostMaterial"/> or the globals "_BlurTexture_0" to "_BlurTexture_3" from the frame after <see cref="CaptureFrameIndex"/>.
/// </summary>
public sealed class BlurBackgroundRenderFeature : RenderFeature
{
    /// <summary>Pass 0 blurs horizontally, pass 1 vertically.</summary>
    public Material? blurMaterial;

    /// <summary>Receives the four blurred textures.</summary>
    public Material? frostMaterial;

    private static readonly LoadedFeatures<BlurBackgroundRenderFeature> loaded = new();

    private readonly BlurRenderPass blurPass = new();

    /// <summary>The feature created last among those whose pipeline is loaded; null without any.</summary>
    public static BlurBackgroundRenderFeature? Instance => loaded.Newest;

    /// <summary>Requests a blur from the next camera of the pipeline, which resets it. Stays set while the feature is not <see cref="Valid"/>.</summary>
    public bool EnableCapture { get; set; }

    /// <summary>The frame in which the last request was served.</summary>
    public int CaptureFrameIndex { get; set; }

    [MemberNotNullWhen(true, nameof(blurMaterial), nameof(frostMaterial))]
    public bool Valid => blurMaterial != null && frostMaterial != null;

    /// <summary>Sets the image to blur. The caller keeps owning it, and may release it once the request is served.</summary>
    public void SetScreenShot(TargetTexture? screenshot) => blurPass.SetScreenShot(screenshot);

    protected override void Create() => loaded.Add(this);

    protected override void Collect(PassList passes, FrameData frame)
    {
        if (!EnableCapture || !Valid)
            return;
        blurPass.Setup(blurMaterial, frostMaterial);
        passes.Add(blurPass);
        CaptureFrameIndex = Time.Frame;
        EnableCapture = false;
    }

    protected override void Dispose()
    {
        loaded.Remove(this);
        blurPass.Dispose();
    }
}
