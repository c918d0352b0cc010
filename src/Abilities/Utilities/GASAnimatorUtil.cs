using Engine.Animation;

namespace GAS.General;

/// <summary>Lists an animator's states in authoring tools. In the client it always returns null.</summary>
public static class GASAnimatorUtil
{
    public static Dictionary<string, MotionClip>? GetAllAnimationState(Animator animator, int layerIndex) => null;
}
