namespace GAS.Runtime;

/// <summary>A task that runs over a span of frames, both ends included.</summary>
public abstract class OngoingAbilityTask : AbilityTaskBase
{
    public abstract void OnStart(int startFrame);

    /// <summary>Also comes when the ability is stopped, whether the task had started or not.</summary>
    public abstract void OnEnd(int endFrame);

    public abstract void OnTick(int frameIndex, int startFrame, int endFrame);
}
