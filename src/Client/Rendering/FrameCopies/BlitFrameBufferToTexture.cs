using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>Copies its camera's colour and depth into global textures, from its start until it is destroyed.</summary>
public sealed class BlitFrameBufferToTexture : StageBehaviour
{
    /// <summary>Owned by this component, and replaced when the camera's size changes. Null before the start and when that copy is off.</summary>
    [NotStored]
    public TargetTexture? colorRT, depthRT, depthTex;

    /// <summary>The global names of the copies.</summary>
    public string _CameraOpaqueTexture = "_CameraOpaqueTexture", _CameraDepthTexture = "_CameraDepthTexture";
    public bool isBlitColorTexture = true;
    public bool isBlitDepthTexture = true;
    public CameraMoment blitEvent = CameraMoment.AfterSky;

    private CameraCopies? copies;

    protected override void OnStarted() => Record();

    protected override void OnLateFrame()
    {
        if (copies is { IsOutdated: true })
            Record();
    }

    protected override void OnDestroyed() => copies?.Dispose();

    private void Record()
    {
        if (SceneObject.Get<Camera>() is not { } camera)
            return;
        copies?.Dispose();
        copies = new(camera, "BlitFrameBufferToTexture");
        if (isBlitColorTexture)
        {
            colorRT = copies.NewColor(_CameraOpaqueTexture);
            copies.Commands.Blit(Target.Camera, colorRT);
            copies.Publish(_CameraOpaqueTexture, colorRT);
        }

        if (isBlitDepthTexture)
        {
            depthTex = copies.NewDepthImage(_CameraDepthTexture, PixelFormat.R32Float);
            depthRT = copies.NewDepthBuffer(_CameraDepthTexture + " buffer");
            copies.Commands.CopyDepth(Target.CameraDepth, depthRT);
            copies.Commands.CopyDepth(depthRT, depthTex);
            copies.Publish(_CameraDepthTexture, depthTex);
        }

        copies.Commands.Execute();
        copies.Attach(blitEvent);
    }
}
