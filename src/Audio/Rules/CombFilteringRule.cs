namespace Tovin.NuvoAudio;

/// <summary>The seconds that must pass before a sound plays again at the same place; 0 or less turns the rule off.</summary>
[Stored]
public class CombFilteringRule(float value) : Rule<float>(value)
{
    public CombFilteringRule() : this(0) { }

    public static implicit operator CombFilteringRule(float value) => new(value);
}
