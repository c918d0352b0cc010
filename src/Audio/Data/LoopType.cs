namespace Tovin.NuvoAudio;

public enum LoopType
{
    None,

    /// <summary>Restarts the same clip in the frame after it has ended.</summary>
    Loop,

    /// <summary>Cross-fades into a newly picked clip on another player.</summary>
    SeamlessLoop,
}
