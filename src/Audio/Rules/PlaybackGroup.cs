namespace Tovin.NuvoAudio;

/// <summary>Rules that a play must pass. Groups form a chain: a sound's group, its bank's group, the global group.</summary>
public abstract class PlaybackGroup : DataObject, IPlayableValidator
{
    [Stored] internal PlaybackGroup? _parent;

    private List<IRule>? rules;
    private bool isBuildingRules;

    public delegate bool IsPlayableDelegate(SoundID id, Vector3 position);

    /// <summary>The global group unless another parent was linked; null for the global group itself.</summary>
    protected PlaybackGroup? Parent
    {
        get
        {
            PlaybackGroup? global = SoundManager.Current?.Setting.GlobalPlaybackGroup;
            if (this == global)
                return null;
            if (_parent == null)
                _parent = global;
            return _parent;
        }
    }

    /// <summary>Tests the rules in order and stops at the first refusal.</summary>
    public bool IsPlayable(SoundID id, Vector3 position)
    {
        foreach (IRule rule in rules ?? BuildRules())
        {
            if (!rule.RuleMethod(id, position))
                return false;
        }

        return true;
    }

    public virtual void OnGetPlayer(IAudioPlayer player) { }

    internal void SetParent(PlaybackGroup? parent)
    {
        // A bank and its sound may name the same group.
        if (parent != this)
            _parent = parent;
    }

    internal IRule GetRule(Type ruleType)
    {
        // Asked while building: the parent links form a cycle.
        IRule? found = isBuildingRules ? null : (rules ?? BuildRules()).Find(rule => rule.GetType() == ruleType);
        return found ?? new EmptyRule(ruleType);
    }

    /// <summary>The rules in test order, each passed through <see cref="Initialize{T}"/>. Called once, on first use.</summary>
    protected abstract IEnumerable<IRule> InitializeRules();

    /// <summary>Binds a rule to its test, or to the parent's test when the rule is not an override.</summary>
    protected IRule Initialize<T>(Rule<T> rule, IsPlayableDelegate ruleMethod)
    {
        PlaybackGroup? parent = Parent;
        return rule.Initialize(ruleMethod, parent == null ? null : parent.GetRule);
    }

    private List<IRule> BuildRules()
    {
        isBuildingRules = true;
        try
        {
            rules = [.. InitializeRules()];
            return rules;
        }
        finally
        {
            isBuildingRules = false;
        }
    }
}
