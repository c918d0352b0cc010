namespace GAS.Runtime;

/// <summary>A task that runs over a span of frames, both ends included.</summary>
public abstract class OngoingAbilityTask : AbilityTaskBase
{
    public abstract void OnStart(int startFrame);

    /// <summary>Called at the clip's last frame, and whenever the timeline is interrupted, even if the task hasn't started or has already ended.</summary>
    public abstract void OnEnd(int endFrame);

    public abstract void OnTick(int frameIndex, int startFrame, int endFrame);
}
