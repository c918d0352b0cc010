namespace QUON.Common;

/// <summary>The back end that animates a model.</summary>
public enum EAnimatorMode
{
    None = 0,
    /// <summary>The engine's state machine.</summary>
    Animator = 1,
    /// <summary>Poses baked into a texture and skinned on the GPU.</summary>
    AnimationIns = 2,
}
