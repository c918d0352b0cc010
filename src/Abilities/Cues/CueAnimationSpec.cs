using Engine.Animation;

namespace GAS.Runtime;

public class CueAnimationSpec : GameplayCueDurationalSpec<CueAnimation>
{
    protected Animator? _animator;

    public CueAnimationSpec(CueAnimation cue, GameplayCueParameters parameters) : base(cue, parameters) => FindAnimator();

    public override void SetSpeed(float speed)
    {
        // The owner may have changed its model since the ability was granted.
        FindAnimator();
        if (_animator != null)
            _animator.Speed = speed;
    }

    public override void OnAdd() => CueAnimators.Play(_animator, cue.StateName);

    public override void OnRemove() { }

    public override void OnGameplayEffectActivate() { }

    public override void OnGameplayEffectDeactivate() { }

    public override void OnTick() { }

    private void FindAnimator() => _animator = CueAnimators.Find(Owner, cue.AnimatorRelativePath, cue.IncludeChildrenAnimator, cue);
}
