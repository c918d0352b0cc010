using Engine.Application;
using Engine.Graphics;

/// <summary>Shows what a camera sees as a blurred still picture.</summary>
public class GaussBlurEffect : ScreenShotter
{
    /// <summary>The game's hook: whether a blurred background is shown.</summary>
    public static Action<bool>? EnableAction;

    /// <summary>How often it is blurred.</summary>
    public int sampleCnt = 15;
    /// <summary>Whether it blurs when it is switched on.</summary>
    public bool autoValid = true;
    /// <summary>Blurs across with its first pass, and up and down with its second.</summary>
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
        EnableAction?.Invoke(true);
    }

    protected override void OnEnabled()
    {
        if (autoValid)
            GaussBlur();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        EnableAction?.Invoke(false);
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
