using Engine.Animation;

namespace GAS.Runtime;

[Stored]
public class AnimationCueClipEvent : ClipEventBase
{
    /// <summary>The clip to play. The owner's animator needs a state with the same name.</summary>
    public MotionClip? animationClip;
}
