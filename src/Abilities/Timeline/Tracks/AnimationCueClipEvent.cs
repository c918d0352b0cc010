using Engine.Animation;

namespace GAS.Runtime;

[Stored]
public class AnimationCueClipEvent : ClipEventBase
{
    /// <summary>The animator's state has its name.</summary>
    public MotionClip? animationClip;
}
