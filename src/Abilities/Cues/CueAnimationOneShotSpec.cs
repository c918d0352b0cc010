using Engine.Animation;

namespace GAS.Runtime;

public class CueAnimationOneShotSpec : GameplayCueInstantSpec<CueAnimationOneShot>
{
    protected readonly Animator? _animator;

    public CueAnimationOneShotSpec(CueAnimationOneShot cue, GameplayCueParameters parameters) : base(cue, parameters) =>
        _animator = CueAnimators.Find(Owner, cue.AnimatorRelativePath, cue.IncludeChildrenAnimator, cue, isRequired: false);

    public override void Trigger() => CueAnimators.Play(_animator, cue.StateName, cue.IsPlayFromBeginning);
}
