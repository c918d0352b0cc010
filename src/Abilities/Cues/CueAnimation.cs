using Engine.Animation;

namespace GAS.Runtime;

/// <summary>Plays a state of the owner's animator.</summary>
public class CueAnimation : GameplayCueDurational
{
    [Stored] internal string _animatorRelativePath = "";
    [Stored] internal bool _includeChildrenAnimator;
    [Stored] internal string _stateName = "";

    public string AnimatorRelativePath => _animatorRelativePath;
    public bool IncludeChildrenAnimator => _includeChildrenAnimator;
    public string StateName => _stateName;

    public override GameplayCueDurationalSpec CreateSpec(GameplayCueParameters parameters) => new CueAnimationSpec(this, parameters);
}

public class CueAnimationSpec : GameplayCueDurationalSpec<CueAnimation>
{
    private readonly Animator? animator;

    public CueAnimationSpec(CueAnimation cue, GameplayCueParameters parameters) : base(cue, parameters)
    {
        animator = CueAnimators.Find(Owner, cue.AnimatorRelativePath, cue.IncludeChildrenAnimator);
        if (animator == null)
            Log.Error(CueAnimators.Missing(cue, cue.AnimatorRelativePath, cue.IncludeChildrenAnimator), cue);
    }

    public override void SetSpeed(float speed)
    {
        if (animator != null)
            animator.Speed = speed;
    }

    public override void OnAdd()
    {
        if (animator != null)
            animator.Play(cue.StateName);
    }

    public override void OnRemove() { }

    public override void OnGameplayEffectActivate() { }

    public override void OnGameplayEffectDeactivate() { }

    public override void OnTick() { }
}
