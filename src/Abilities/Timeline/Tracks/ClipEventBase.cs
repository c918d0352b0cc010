namespace GAS.Runtime;

/// <summary>Something that lasts from its start frame to its end frame, both included.</summary>
public abstract class ClipEventBase : TrackEventBase
{
    public int durationFrame;

    public int EndFrame => startFrame + durationFrame;
}
