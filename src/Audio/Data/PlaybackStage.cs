namespace Tovin.NuvoAudio;

/// <summary>The stages of a chained sound.</summary>
public enum PlaybackStage
{
    None,
    Start,
    Loop,
    End,
}
