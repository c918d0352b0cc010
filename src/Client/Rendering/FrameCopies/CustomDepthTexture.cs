using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>
/// Copies its camera's colour and depth after the sky, and publishes the depth as "_CameraDepthTexture". The copy is a 16-bit float,
/// coarse far from a perspective camera; <see cref="BlitFrameBufferToTexture"/> keeps all bits. Once disabled it doesn't copy again.
/// </summary>
public sealed class CustomDepthTexture : StageBehaviour
{
    /// <summary>Owned by this component, and replaced when the camera's size changes. Null without a camera.</summary>
    [NotStored]
    public TargetTexture? depthRT, colorRT, depthTex;

    private CameraCopies? copies;

    protected override void OnCreated() => Record();

    protected override void OnLateFrame()
    {
        if (copies is { IsOutdated: true })
            Record();
    }

    protected override void OnDisabled() => copies?.Detach();

    protected override void OnDestroyed() => copies?.Dispose();

    private void Record()
    {
        if (SceneObject.Get<Camera>() is not { } camera)
            return;
        copies?.Dispose();
        copies = new(camera, "CommandBuffer_DepthBuffer");
        depthRT = copies.NewDepthBuffer("MainDepthBuffer");
        colorRT = copies.NewColor("MainColorBuffer");
        depthTex = copies.NewDepthImage("SceneDepthTex", PixelFormat.R16Float);
        copies.Commands.CopyDepth(Target.CameraDepth, depthRT);
        copies.Commands.SetTarget(Target.Camera, depthRT);
        copies.Commands.Blit(Target.Camera, colorRT);
        copies.Commands.CopyDepth(depthRT, depthTex);
        copies.Publish("_CameraDepthTexture", depthTex);
        copies.Attach(CameraMoment.AfterSky);
    }
}
