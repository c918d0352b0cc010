using Engine.Scene;

namespace Engine.Animation;

/// <summary>The states that an animator can play, each with a clip.</summary>
public class AnimationController : EngineObject
{
    internal AnimationController() { }

    /// <summary>The clips of its states.</summary>
    public virtual IReadOnlyList<MotionClip> Clips => [];
}
