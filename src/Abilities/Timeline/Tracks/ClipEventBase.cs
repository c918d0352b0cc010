namespace GAS.Runtime;

/// <summary>A timeline event that lasts from its start frame to its end frame, inclusive.</summary>
public abstract class ClipEventBase : TrackEventBase
{
    /// <summary>A clip that reaches past the timeline's last frame isn't ended there: its buff, for example, stays, and each use adds another.</summary>
    public int durationFrame;

    public int EndFrame => startFrame + durationFrame;
}
