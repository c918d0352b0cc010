using Engine.Animation;

namespace GAS.Runtime;

/// <summary>Changes the speed of the owner's animator while an effect is active. On a timeline it does nothing.</summary>
public class CueAnimationSpeedModifier : GameplayCueDurational
{
    protected const int LabelWidth = 120;

    public string animatorRelativePath = "";
    public bool includeChildrenAnimator;
    public float speed = 1;
    public float defaultSpeed = 1;

    public override GameplayCueDurationalSpec CreateSpec(GameplayCueParameters parameters) => new GCS_ChangeAnimationSpeed(this, parameters);
}

public class GCS_ChangeAnimationSpeed : GameplayCueDurationalSpec<CueAnimationSpeedModifier>
{
    private readonly Animator? animator;

    public GCS_ChangeAnimationSpeed(CueAnimationSpeedModifier cue, GameplayCueParameters parameters) : base(cue, parameters)
    {
        animator = CueAnimators.Find(Owner, cue.animatorRelativePath, cue.includeChildrenAnimator);
        if (animator == null)
            Log.Error(CueAnimators.Missing(cue, cue.animatorRelativePath, cue.includeChildrenAnimator), cue);
    }

    public override void SetSpeed(float speed) { }

    public override void OnAdd() { }

    public override void OnRemove() { }

    public override void OnGameplayEffectActivate() => Run(cue.speed);

    public override void OnGameplayEffectDeactivate() => Run(cue.defaultSpeed);

    public override void OnTick() { }

    private void Run(float speed)
    {
        if (animator != null)
            animator.Speed = speed;
    }
}
