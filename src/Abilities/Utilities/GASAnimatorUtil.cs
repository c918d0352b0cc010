using Engine.Animation;

namespace GAS.General;

/// <summary>For tools: an animator's states by name, which only they can tell.</summary>
public static class GASAnimatorUtil
{
    public static Dictionary<string, MotionClip>? GetAllAnimationState(Animator animator, int layerIndex) => null;
}
