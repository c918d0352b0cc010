namespace GAS.Runtime;

/// <summary>A durational cue on a timeline.</summary>
public class RuntimeDurationCueClip : RuntimeClipInfo
{
    public GameplayCueDurationalSpec cueSpec = null!;

    // Null if the owner's tags ruled the cue out when the clip began.
    private GameplayCueDurationalSpec? playing;

    internal override void Begin(ITimelinePlayback playback, float speed)
    {
        playing = cueSpec.Triggerable() ? cueSpec : null;
        playing?.SetSpeed(speed);
        playing?.OnAdd();
    }

    internal override void Tick(int frame) => playing?.OnTick();

    internal override void End() => playing?.OnRemove();

    internal override void Interrupt(int frame)
    {
        if (frame <= endFrame)
            cueSpec.OnRemove();
    }
}
