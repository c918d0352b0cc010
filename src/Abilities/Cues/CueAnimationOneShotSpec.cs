using Engine.Animation;

namespace GAS.Runtime;

public class CueAnimationOneShotSpec : GameplayCueInstantSpec<CueAnimationOneShot>
{
    protected readonly Animator? _animator;

    public CueAnimationOneShotSpec(CueAnimationOneShot cue, GameplayCueParameters parameters) : base(cue, parameters)
    {
        _animator = CueAnimators.Find(Owner, cue.AnimatorRelativePath, cue.IncludeChildrenAnimator);
        if (_animator == null)
            Log.Warning(CueAnimators.Missing(cue, cue.AnimatorRelativePath, cue.IncludeChildrenAnimator), cue);
    }

    public override void Trigger()
    {
        if (_animator != null)
            _animator.Play(cue.StateName, cue.IsPlayFromBeginning ? 0 : null);
    }
}
