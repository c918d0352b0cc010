namespace Tovin.NuvoAudio;

/// <summary>Recommended values.</summary>
public static class NuvoAdvice
{
    public const float FadeTime_Immediate = 0;
    public const float FadeTime_Quick = 0.5f;
    public const float FadeTime_Smooth = 1;

    public const float LowPassFrequency = 300;
    public const float HighPassFrequency = 2000;

    public const Ease VolumeIncreaseEase = Ease.InCubic;
    public const Ease VolumeDecreaseEase = Ease.OutSine;
    public const Ease LowPassInEase = Ease.OutCubic;
    public const Ease LowPassOutEase = Ease.InCubic;
    public const Ease HighPassInEase = Ease.InCubic;
    public const Ease HighPassOutEase = Ease.OutCubic;

    public static float FullVolume => AudioConstant.FullVolume;
}
