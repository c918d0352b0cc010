namespace GAS.Runtime;

/// <summary>Changes the speed of the owner's animator while an effect is active. On a timeline it does nothing.</summary>
public class CueAnimationSpeedModifier : GameplayCueDurational
{
    public const int LabelWidth = 120;

    public string animatorRelativePath = "";
    public bool includeChildrenAnimator;
    public float speed = 1;
    public float defaultSpeed = 1;

    public override GameplayCueDurationalSpec CreateSpec(GameplayCueParameters parameters) => new GCS_ChangeAnimationSpeed(this, parameters);
}
