using System.Text;
using Engine.Application;

/// <summary>Sets the render resolution.</summary>
public static class BaseUtil
{
    public const string ResolutionFactorKey = "ResolutionFactor";

    private const int TargetWidth = 1080, TargetHeight = 1920;
    private const float TargetRatio = 0.5625f;

    public static void SetResolution() => SetResolutionInternal(Preferences.GetFloat(ResolutionFactorKey, 1));

    /// <summary>
    /// Picks the smallest resolution with the screen's aspect ratio that covers 1080x1920, capped at the screen's size. The factor is ignored.
    /// </summary>
    public static void SetResolutionInternal(float factor)
    {
        int screenWidth = Screen.Width, screenHeight = Screen.Height;
        float ratio = (float)screenWidth / screenHeight;
        var (width, height) = Fit(screenWidth, screenHeight, ratio);
        StringBuilder text = ClientCommon.tempStrBuilder.Clear();
        text.Append($"[Quality] Resolution Start Width:{screenWidth}, Height:{screenHeight}, ScreenRatio:{ratio}, ")
            .Append($"TargetW:{TargetWidth}, TargetH:{TargetHeight}, targetRatio:{TargetRatio}")
            .Append($"=======>>> Resolution Width:{width}, Height:{height}");
        Log.Info(text.ToString());
        Screen.SetResolution(width, height);
    }

    internal static (int Width, int Height) Fit(int screenWidth, int screenHeight, float ratio)
    {
        if (ratio < TargetRatio)
        {
            int height = Rounded(TargetWidth / ratio);
            return screenHeight < height ? (Rounded(ratio * screenHeight), screenHeight) : (TargetWidth, height);
        }

        int width = Rounded(ratio * TargetHeight);
        return screenWidth < width ? (screenWidth, Rounded(screenWidth / ratio)) : (width, TargetHeight);
    }

    private static int Rounded(float length) => (int)Math.Round((double)length);
}
