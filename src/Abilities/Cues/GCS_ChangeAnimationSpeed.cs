using Engine.Animation;

namespace GAS.Runtime;

public class GCS_ChangeAnimationSpeed : GameplayCueDurationalSpec<CueAnimationSpeedModifier>
{
    protected readonly Animator? _animator;

    public GCS_ChangeAnimationSpeed(CueAnimationSpeedModifier cue, GameplayCueParameters parameters) : base(cue, parameters) =>
        _animator = CueAnimators.Find(Owner, cue.animatorRelativePath, cue.includeChildrenAnimator, cue);

    public override void SetSpeed(float speed) { }

    public override void OnAdd() { }

    public override void OnRemove() { }

    public override void OnGameplayEffectActivate() => SetAnimatorSpeed(cue.speed);

    public override void OnGameplayEffectDeactivate() => SetAnimatorSpeed(cue.defaultSpeed);

    public override void OnTick() { }

    private void SetAnimatorSpeed(float speed)
    {
        if (_animator != null)
            _animator.Speed = speed;
    }
}
