/*
 * Holds the limits and defaults for volume, frequency, pitch, priority and spatial playback.
 * Volume limits exist in linear, decibel and log10 form, so a change to one form must be carried
 * over to the others.
 */
namespace Tovin.Extension;

public static class AudioConstant
{
    /// <summary>
    /// Kept above zero because log10 of 0 is minus infinity; 20 * log10(0.0001) = -80, which is
    /// MinDecibelVolume.
    /// </summary>
    public const float MinVolume = 0.0001f;
    public const float FullVolume = 1;
    /// <summary>
    /// A gain of 10 equals 20 * log10(10) = 20 dB, which is MaxDecibelVolume.
    /// </summary>
    public const float MaxVolume = 10;

    public const float DefaultDecibelVolumeScale = 20;
    public const float MinDecibelVolume = -80;
    public const float FullDecibelVolume = 0;
    public const float MaxDecibelVolume = 20;

    public const float MinFrequency = 10;
    public const float MaxFrequency = 22000;

    public const float DefaultDoppler = 1;
    public const float AttenuationMinDistance = 80;
    public const float AttenuationMaxDistance = 100;
    public const float SpatialBlend_3D = 1;
    public const float SpatialBlend_2D = 0;
    public const float DefaultSpread = 0;
    public const float DefaultReverZoneMix = 1;
    public const float DefaultPanStereo = 0;
    public const Rolloff DefaultRolloffMode = Rolloff.Logarithmic;

    public const float DefaultPitch = 1;
    public const float MinAudioSourcePitch = -3;
    public const float MaxAudioSourcePitch = 3;
    public const float MinPlayablePitch = 0.01f;
    public const float MaxMixerPitch = 10;

    public const int DefaultPriority = 128;
    public const int HighestPriority = 0;
    public const float LowestPriority = 256;

    // log10 of the volume and frequency limits.
    public const float MinLogValue = -4;
    public const float MaxLogValue = 1;
    public const float FullVolumeLogValue = 0;
    public const float MinFrequencyLogValue = 1;
    public const float MaxFrequencyLogValue = 4.3424225f;

    public const float MixerWarmUpTime = 0.1f;

    /// <summary>
    /// The width of the decibel range including boost: 20 - (-80) = 100.
    /// </summary>
    public static float DecibelVolumeFullScale => MaxDecibelVolume - MinDecibelVolume;
}
