namespace GAS.Runtime;

/// <summary>A timeline event that lasts from its start frame to its end frame, inclusive.</summary>
public abstract class ClipEventBase : TrackEventBase
{
    public int durationFrame;

    public int EndFrame => startFrame + durationFrame;
}
