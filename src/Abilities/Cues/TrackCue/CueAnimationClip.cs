using Engine.Animation;

namespace GAS.Runtime.TrackCue;

/// <summary>Plays an animation clip of a timeline on the owner's animator.</summary>
public class CueAnimationClip(AbilitySpec abilitySpec, params object[] customArguments)
{
    protected readonly GameplayCueParameters _parameters = new() { sourceAbilitySpec = abilitySpec, customArguments = customArguments };
    protected AnimationCueClipEvent cue = null!;
    protected Animator? _animator;

    public AbilitySystemComponent Owner { get; } = abilitySpec.Owner;

    public void SetCue(AnimationCueClipEvent clipEvent) => cue = clipEvent;

    /// <summary>Called at each start: the owner gets its model after the ability, and may change it.</summary>
    public void SetSpeed(float speed)
    {
        _animator = CueAnimators.FindBelow(Owner.SceneObject);
        if (_animator != null)
            _animator.Speed = speed;
        else
            Log.Error("Animator is null. Please check the cue asset: " + cue.animationClip?.Name, Owner);
    }

    public void OnAdd()
    {
        if (cue.animationClip != null)
            CueAnimators.Play(_animator, cue.animationClip.Name);
    }

    public void OnRemove() { }

    public void OnTick() { }
}
