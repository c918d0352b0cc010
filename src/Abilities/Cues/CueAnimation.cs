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
