namespace GAS.Runtime;

/// <summary>An ongoing task on a timeline. <see cref="task"/> is null if its class wasn't found.</summary>
public class RuntimeTaskClip : RuntimeClipInfo
{
    public OngoingAbilityTask? task;

    internal override void Begin(ITimelinePlayback playback, float speed) => task?.OnStart(startFrame);

    internal override void Tick(int frame) => task?.OnTick(frame, startFrame, endFrame);

    internal override void End() => task?.OnEnd(endFrame);
}
