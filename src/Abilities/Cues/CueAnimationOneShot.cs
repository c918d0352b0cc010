using Engine.Animation;

namespace GAS.Runtime;

/// <summary>Plays a state of the owner's animator, and then forgets about it.</summary>
public class CueAnimationOneShot : GameplayCueInstant
{
    [Stored] internal string _animatorRelativePath = "";
    [Stored] internal bool _includeChildrenAnimator;
    [Stored] internal string _stateName = "";
    [Stored] internal bool _isPlayFromBeginning;

    public string AnimatorRelativePath => _animatorRelativePath;
    public bool IncludeChildrenAnimator => _includeChildrenAnimator;
    public string StateName => _stateName;

    /// <summary>Whether a state that plays already begins anew.</summary>
    public bool IsPlayFromBeginning => _isPlayFromBeginning;

    public override GameplayCueInstantSpec CreateSpec(GameplayCueParameters parameters) => new CueAnimationOneShotSpec(this, parameters);
}

public class CueAnimationOneShotSpec : GameplayCueInstantSpec<CueAnimationOneShot>
{
    private readonly Animator? animator;

    public CueAnimationOneShotSpec(CueAnimationOneShot cue, GameplayCueParameters parameters) : base(cue, parameters)
    {
        animator = CueAnimators.Find(Owner, cue.AnimatorRelativePath, cue.IncludeChildrenAnimator);
        if (animator == null)
            Log.Warning(CueAnimators.Missing(cue, cue.AnimatorRelativePath, cue.IncludeChildrenAnimator), cue);
    }

    public override void Trigger()
    {
        if (animator != null)
            animator.Play(cue.StateName, cue.IsPlayFromBeginning ? 0 : null);
    }
}
