namespace Tovin.NuvoAudio.Tools;

/// <summary>How a slider position maps to a volume.</summary>
public enum SliderType
{
    Linear,
    Logarithmic,

    /// <summary>Piecewise linear in decibels, finer towards full volume.</summary>
    NuvoVolume,
    NuvoVolumeNoField,
}
