using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;

/// <summary>Shows what a camera sees as a still picture, such as behind a dialog.</summary>
public class ScreenShotter : StageBehaviour
{
    /// <summary>What shows the picture; the object's own image until set.</summary>
    public TextureImage? tex;
    /// <summary>By how much the picture is smaller than the image.</summary>
    public float ratio = 1.5f;
    /// <summary>Whether the picture is given back when this is switched off.</summary>
    public bool autoReleaseRT = true;

    private static Camera? actualCamera;

    static ScreenShotter() => App.Ended += static () => actualCamera = null;

    /// <summary>The picture.</summary>
    protected TargetTexture? _rt { get; private set; }

    /// <summary>Chooses the camera instead of the main one, or lets it go if it is the chosen one.</summary>
    public static void SetActualCamera(Camera? camera, bool set)
    {
        if (set)
            actualCamera = camera;
        else if (actualCamera == camera)
            actualCamera = null;
    }

    public void CaptureScreen()
    {
        Camera? camera = actualCamera != null ? actualCamera : Camera.Main;
        if (tex == null || camera == null)
            return;
        if (_rt == null)
        {
            Rect area = tex.Rectangle.Rect;
            _rt = CommonUtils.CreateRenderTexture((int)MathF.Floor(area.Width / ratio), (int)MathF.Floor(area.Height / ratio), PixelFormat.Rgb565);
        }

        TargetTexture? usual = camera.Target;
        camera.Target = _rt;
        camera.Render();
        camera.Target = usual;
        tex.Texture = _rt;
    }

    public void Release()
    {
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
