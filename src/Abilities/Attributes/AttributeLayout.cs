namespace GAS.Runtime;

/// <summary>The attributes of an entity in a fixed order. All its snapshots share it, so that each costs only its numbers.</summary>
internal sealed class AttributeLayout
{
    private readonly (AttributeSet Set, string[] Names)[] sets;

    public AttributeLayout(Dictionary<string, AttributeSet>.ValueCollection sets)
    {
        this.sets = [.. sets.Select(set => (set, set.AttributeNames))];
        Attributes = [.. this.sets.SelectMany(entry => entry.Names, (entry, name) => entry.Set[name]).OfType<AttributeBase>()];
        for (int i = 0; i < Attributes.Length; i++)
            Places[Attributes[i].Name] = i;
    }

    public AttributeBase[] Attributes { get; }

    public Dictionary<string, int> Places { get; } = [];

    /// <summary>Whether these are still the same sets with the same attributes.</summary>
    public bool Fits(Dictionary<string, AttributeSet>.ValueCollection current)
    {
        if (current.Count != sets.Length)
            return false;
        int i = 0;
        foreach (AttributeSet set in current)
        {
            if (set != sets[i].Set || set.AttributeNames != sets[i].Names)
                return false;
            i++;
        }

        return true;
    }
}
