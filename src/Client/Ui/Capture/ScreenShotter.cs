using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;
using SceneOrnament.TileRenderer;

/// <summary>Shows a snapshot of what a camera sees, for example behind a dialog.</summary>
public class ScreenShotter : StageBehaviour
{
    /// <summary>The image that shows the snapshot; defaults to the one on the same object.</summary>
    public TextureImage? tex;
    /// <summary>The downscale factor: the snapshot's resolution is the image's size divided by this.</summary>
    public float ratio = 1.5f;
    /// <summary>Whether disabling the component returns the render target to its pool.</summary>
    public bool autoReleaseRT = true;

    private static Camera? actualCamera;

    static ScreenShotter() => App.Ended += static () => actualCamera = null;

    /// <summary>The pooled render target that holds the snapshot; null before a capture and after <see cref="Release"/>.</summary>
    protected TargetTexture? _rt { get; private set; }

    /// <summary>Makes all snapshots use this camera instead of the main one; with set false, undoes that if it is the current choice.</summary>
    public static void SetActualCamera(Camera? camera, bool set)
    {
        if (set)
            actualCamera = camera;
        else if (actualCamera == camera)
            actualCamera = null;
    }

    public void CaptureScreen()
    {
        Camera? camera = actualCamera.OrNull() ?? Camera.Main;
        if (tex == null || camera == null)
            return;
        if (_rt == null)
        {
            Rect area = tex.Rectangle.Rect;
            _rt = CommonUtils.CreateRenderTexture((int)MathF.Floor(area.Width / ratio), (int)MathF.Floor(area.Height / ratio), PixelFormat.Rgb565);
        }

        // Ornaments are queued late in each frame, but dialogs mostly open earlier.
        if (TileController.Instance.OrNull() is { SceneObject.ActiveInTree: true } ornaments)
            ornaments.ForceUpdateOnce();
        // The camera may also see the image itself. Without a material, it isn't drawn.
        (TargetTexture? usual, Material? material) = (camera.Target, tex.Drawn.Material);
        (camera.Target, tex.Drawn.Material) = (_rt, null);
        camera.Render();
        (camera.Target, tex.Drawn.Material) = (usual, material);
        tex.Texture = _rt;
    }

    /// <summary>Returns the snapshot to its pool. The image shows nothing then.</summary>
    public void Release()
    {
        if (_rt != null && tex != null && tex.Texture == _rt)
            tex.Texture = AtlasPainter.Transparent;
        TargetTexture.GiveBack(_rt);
        _rt = null;
    }

    protected override void OnCreated()
    {
        if (tex == null)
            tex = SceneObject.Get<TextureImage>();
    }

    protected override void OnDisabled()
    {
        if (autoReleaseRT)
            Release();
    }

    protected override void OnDestroyed() => Release();
}
