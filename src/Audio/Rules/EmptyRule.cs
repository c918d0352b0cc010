namespace Tovin.NuvoAudio;

/// <summary>Stands in for a rule that is missing, and accepts every play.</summary>
public class EmptyRule : IRule
{
    public EmptyRule(Type ruleType) => Log.Error(
        $"Can't find a valid rule instance of {ruleType}, It might not be initialized, " +
        "or there's no default rule available when the override option is off. As a result, a method that always passes is returned");

    public PlaybackGroup.IsPlayableDelegate RuleMethod => RuleExtension.EmptyRuleMethod;
}
