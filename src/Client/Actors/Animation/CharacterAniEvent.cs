using Engine.Animation;
using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Turns registered times of a model's clips into callbacks. Sits on the model's root.</summary>
public class CharacterAniEvent : StageBehaviour
{
    private Animator? animator;

    /// <summary>Invoked on the main thread with the name of the animation.</summary>
    public Action<string>? AnimationEventNotify { get; set; }

    public void Init(Animator? modelAnimator) => animator = modelAnimator;

    /// <summary>Adds events, in seconds, to the controller's clip of that name, for all models that share it. A clip that has events is left alone.</summary>
    public void RegisterAniEvent(string? aniname, float eventStartTime, float eventLoopInterval)
    {
        if (string.IsNullOrEmpty(aniname) || animator == null || animator.Controller == null)
            return;
        foreach (MotionClip clip in animator.Controller.Clips)
        {
            if (clip.Name == aniname)
                ClipEvents.AddRepeating(clip, aniname, eventStartTime, eventLoopInterval);
        }
    }

    /// <summary>Called by name from the clips' events.</summary>
    public void AniEventNotify(string eventName) => Callbacks.Run(AnimationEventNotify, eventName);

    public void ClearAniEvent() => AnimationEventNotify = null;
}
