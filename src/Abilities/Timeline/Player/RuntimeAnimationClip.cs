using GAS.Runtime.TrackCue;

namespace GAS.Runtime;

/// <summary>An animation on a timeline. It keeps playing if the timeline is interrupted.</summary>
public class RuntimeAnimationClip : RuntimeClipInfo
{
    public CueAnimationClip cueSpec = null!;

    internal override void Begin(ITimelinePlayback playback, float speed)
    {
        cueSpec.SetSpeed(speed);
        cueSpec.OnAdd();
    }

    internal override void Tick(int frame) => cueSpec.OnTick();

    internal override void End() => cueSpec.OnRemove();

    internal override void Interrupt(int frame) { }
}
