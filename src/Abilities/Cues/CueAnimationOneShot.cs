namespace GAS.Runtime;

/// <summary>Starts a state of the owner's animator, fire-and-forget.</summary>
public class CueAnimationOneShot : GameplayCueInstant
{
    [Stored] internal string _animatorRelativePath = "";
    [Stored] internal bool _includeChildrenAnimator;
    [Stored] internal string _stateName = "";
    [Stored] internal bool _isPlayFromBeginning;

    public string AnimatorRelativePath => _animatorRelativePath;
    public bool IncludeChildrenAnimator => _includeChildrenAnimator;
    public string StateName => _stateName;

    /// <summary>Whether to restart the state if it is already playing.</summary>
    public bool IsPlayFromBeginning => _isPlayFromBeginning;

    public override GameplayCueInstantSpec CreateSpec(GameplayCueParameters parameters) => new CueAnimationOneShotSpec(this, parameters);
}
