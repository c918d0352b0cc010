using Engine.Animation;

namespace GAS.Runtime;

public class CueAnimationSpec(CueAnimation cue, GameplayCueParameters parameters) : GameplayCueDurationalSpec<CueAnimation>(cue, parameters)
{
    protected Animator? _animator;

    public override void SetSpeed(float speed)
    {
        FindAnimator();
        if (_animator != null)
            _animator.Speed = speed;
    }

    public override void OnAdd()
    {
        FindAnimator();
        // A fire applies its effect again and again, so its victim's animation has to go on.
        CueAnimators.Play(_animator, cue.StateName, fromBeginning: _parameters.sourceAbilitySpec == null ? false : null);
    }

    public override void OnRemove() { }

    public override void OnGameplayEffectActivate() { }

    public override void OnGameplayEffectDeactivate() { }

    public override void OnTick() { }

    // At each start: abilities are granted before the owner's model has been loaded, and it may change.
    private void FindAnimator() => _animator = CueAnimators.Find(Owner, cue.AnimatorRelativePath, cue.IncludeChildrenAnimator, cue);
}
