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
