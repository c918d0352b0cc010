namespace GAS.Runtime;

/// <summary>An ongoing task on a timeline; null when its class is missing.</summary>
public class RuntimeTaskClip : RuntimeClipInfo
{
    public OngoingAbilityTask? task;

    internal override void Begin(ITimelinePlay play, float speed) => task?.OnStart(startFrame);

    internal override void Tick(int frame) => task?.OnTick(frame, startFrame, endFrame);

    internal override void End() => task?.OnEnd(endFrame);
}
