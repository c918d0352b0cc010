using Tovin.NuvoAudio.Tools;
using static Tovin.Extension.AudioConstant;

namespace Tovin.NuvoAudio;

public static partial class Utility
{
    /// <summary>The decibel values that divide a <see cref="SliderType.NuvoVolume"/> slider into segments of equal width.</summary>
    public static readonly float[] NuvoVolumeSplitPoints = [-80, -60, -36, -24, -12, -6, 0, 6, 20];

    /// <summary>Converts a slider position (0 to 1) to a linear gain.</summary>
    public static float SliderToVolume(SliderType sliderType, float normalizedValue, bool allowBoost)
    {
        float position = Math.Max(normalizedValue, MinVolume);
        return sliderType switch
        {
            SliderType.Logarithmic => MathF.Pow(10, Decades(allowBoost) * Math.Min(position, 1) + MinLogValue),
            SliderType.NuvoVolume or SliderType.NuvoVolumeNoField => SliderToNuvoVolume(position, allowBoost),
            _ => position * TopVolume(allowBoost),
        };
    }

    /// <summary>Converts a linear gain to a slider position (0 to 1).</summary>
    public static float VolumeToSlider(SliderType sliderType, float volume, bool allowBoost) => sliderType switch
    {
        SliderType.Logarithmic => Math.Clamp((MathF.Log10(volume.ClampNormalize(allowBoost)) - MinLogValue) / Decades(allowBoost), 0, 1),
        SliderType.NuvoVolume or SliderType.NuvoVolumeNoField => NuvoVolumeToSlider(volume, allowBoost),
        _ => Math.Clamp((volume - MinVolume) / (TopVolume(allowBoost) - MinVolume), 0, 1),
    };

    public static int GetFullVolumeSplitPointIndex() => Array.IndexOf(NuvoVolumeSplitPoints, FullDecibelVolume);

    /// <summary>The width of one segment of the slider.</summary>
    public static float GetNuvoVolumeStep(bool allowBoost) => 1f / SegmentCount(allowBoost);

    public static float SliderToNuvoVolume(float sliderValue, bool allowBoost = true)
    {
        if (sliderValue >= 1)
            return TopVolume(allowBoost);
        // Segment and fraction come from one quotient: computed separately, they round differently at a segment border.
        float segments = sliderValue / GetNuvoVolumeStep(allowBoost);
        int segment = Math.Clamp((int)segments, 0, SegmentCount(allowBoost) - 1);
        return float.Lerp(NuvoVolumeSplitPoints[segment], NuvoVolumeSplitPoints[segment + 1], segments - segment).ToNormalizeVolume(allowBoost);
    }

    public static float NuvoVolumeToSlider(float vol, bool allowBoost = true)
    {
        float decibels = vol.ToDecibel(allowBoost).ClampDecibel(allowBoost);
        for (int segment = 0; segment < SegmentCount(allowBoost); segment++)
        {
            float low = NuvoVolumeSplitPoints[segment], high = NuvoVolumeSplitPoints[segment + 1];
            if (decibels < high)
                return GetNuvoVolumeStep(allowBoost) * (segment + (decibels - low) / (high - low));
        }

        return 1;
    }

    private static int SegmentCount(bool allowBoost) => allowBoost ? NuvoVolumeSplitPoints.Length - 1 : GetFullVolumeSplitPointIndex();

    private static float TopVolume(bool allowBoost) => allowBoost ? MaxVolume : FullVolume;

    private static float Decades(bool allowBoost) => (allowBoost ? MaxLogValue : FullVolumeLogValue) - MinLogValue;
}
