using Engine.Application;
using Engine.Graphics;

/// <summary>Shows a blurred snapshot of what a camera sees.</summary>
public class GaussBlurEffect : ScreenShotter
{
    /// <summary>Set by the game: invoked with true after a blur, and with false when a component is disabled.</summary>
    public static Action<bool>? EnableAction;

    /// <summary>The number of blur iterations.</summary>
    public int sampleCnt = 15;
    /// <summary>Whether enabling the component captures and blurs.</summary>
    public bool autoValid = true;
    /// <summary>The blur material: pass 0 blurs horizontally, pass 1 vertically.</summary>
    public Material? gaussMater;

    private TargetTexture? halfway;

    static GaussBlurEffect() => App.Ended += static () => EnableAction = null;

    public void GaussEffect(bool IsShow)
    {
        if (IsShow)
            GaussBlur();
        else
            Release();
    }

    public void GaussBlur()
    {
        CaptureScreen();
        if (gaussMater == null || _rt == null)
            return;
        if (halfway == null)
            halfway = CommonUtils.CreateRenderTexture(_rt.Width, _rt.Height, PixelFormat.Rgb565);
        for (int i = 0; i < sampleCnt; i++)
        {
            Drawing.Blit(_rt, halfway, gaussMater, 0);
            Drawing.Blit(halfway, _rt, gaussMater, 1);
        }

        if (autoReleaseRT)
            ReleaseHalfway();
        Callbacks.Run(ref EnableAction, true);
    }

    protected override void OnEnabled()
    {
        if (autoValid)
            GaussBlur();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Callbacks.Run(ref EnableAction, false);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ReleaseHalfway();
    }

    private void ReleaseHalfway()
    {
        TargetTexture.GiveBack(halfway);
        halfway = null;
    }
}
