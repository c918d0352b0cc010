namespace Tovin.NuvoAudio;

/// <summary>How many plays of a group may be active at once; 0 or less means no limit.</summary>
[Stored]
public class MaxPlayableCountRule(int value) : Rule<int>(value)
{
    public MaxPlayableCountRule() : this(0) { }

    public static implicit operator MaxPlayableCountRule(int value) => new(value);
}
