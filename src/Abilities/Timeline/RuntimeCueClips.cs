using GAS.Runtime.TrackCue;

namespace GAS.Runtime;

/// <summary>A durational cue on a timeline.</summary>
public class RuntimeDurationCueClip : RuntimeClipInfo
{
    public GameplayCueDurationalSpec cueSpec = null!;

    internal override void Begin(ITimelinePlay play, float speed)
    {
        cueSpec.SetSpeed(speed);
        cueSpec.OnAdd();
    }

    internal override void Tick(int frame) => cueSpec.OnTick();

    internal override void End() => cueSpec.OnRemove();

    internal override void BreakOff(int frame)
    {
        if (frame <= endFrame)
            End();
    }
}

/// <summary>An animation on a timeline. Nothing is undone when the play is broken off.</summary>
public class RuntimeAnimationClip : RuntimeClipInfo
{
    public CueAnimationClip cueSpec = null!;

    internal override void Begin(ITimelinePlay play, float speed)
    {
        cueSpec.SetSpeed(speed);
        cueSpec.OnAdd();
    }

    internal override void Tick(int frame) => cueSpec.OnTick();

    internal override void End() => cueSpec.OnRemove();

    internal override void BreakOff(int frame) { }
}

/// <summary>A sound on a timeline.</summary>
public class RuntimeSoundEffectClip : RuntimeClipInfo
{
    public CueSoundEffect cueSpec = null!;

    internal override void Begin(ITimelinePlay play, float speed) => cueSpec.OnAdd();

    internal override void Tick(int frame) => cueSpec.OnTick();

    internal override void End() => cueSpec.OnRemove();
}

/// <summary>A visual effect on a timeline.</summary>
public class RuntimeFxClip : RuntimeClipInfo
{
    public CueFx cueSpec = null!;

    internal override void Begin(ITimelinePlay play, float speed) => cueSpec.OnAdd();

    internal override void Tick(int frame) => cueSpec.OnTick();

    internal override void End() => cueSpec.OnRemove();
}
