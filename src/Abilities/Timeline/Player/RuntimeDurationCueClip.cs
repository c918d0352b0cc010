namespace GAS.Runtime;

/// <summary>A durational cue on a timeline.</summary>
public class RuntimeDurationCueClip : RuntimeClipInfo
{
    public GameplayCueDurationalSpec cueSpec = null!;

    internal override void Begin(ITimelinePlayback playback, float speed)
    {
        cueSpec.SetSpeed(speed);
        cueSpec.OnAdd();
    }

    internal override void Tick(int frame) => cueSpec.OnTick();

    internal override void End() => cueSpec.OnRemove();

    internal override void Interrupt(int frame)
    {
        if (frame <= endFrame)
            End();
    }
}
