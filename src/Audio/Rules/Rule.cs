namespace Tovin.NuvoAudio;

/// <summary>A setting of a playback group with its test. Mark derived classes <c>[Stored]</c> and give them a parameterless constructor.</summary>
public abstract class Rule<T>(T value) : IRule
{
    private const string NamespacePrefix = "Tovin.NuvoAudio.";

    public T Value = value;

    /// <summary>False to use the parent group's rule of the same type instead.</summary>
    [Stored] internal bool _isOverride = true;

    private PlaybackGroup.IsPlayableDelegate? ruleMethod;

    public PlaybackGroup.IsPlayableDelegate RuleMethod
    {
        get
        {
            if (ruleMethod == null)
                Log.Error($"{GetType()} is not initialized yet! As a result, a method that always passes will be returned.");
            return ruleMethod ?? RuleExtension.EmptyRuleMethod;
        }
    }

    public static implicit operator T?(Rule<T>? rule) => rule == null ? default : rule.Value;

    public override string ToString()
    {
        string name = GetType().ToString();
        return $"{(name.StartsWith(NamespacePrefix, StringComparison.Ordinal) ? name[NamespacePrefix.Length..] : name)} | Value: {Value}";
    }

    internal IRule Initialize(PlaybackGroup.IsPlayableDelegate? ruleMethod, Func<Type, IRule>? onGetParentRule)
    {
        this.ruleMethod = (_isOverride ? ruleMethod : onGetParentRule?.Invoke(GetType()).RuleMethod) ?? RuleExtension.EmptyRuleMethod;
        return this;
    }
}
