namespace GAS.Runtime;

/// <summary>An entity's attributes in a fixed order. Its snapshots share the layout, so each snapshot only needs an array of values.</summary>
internal sealed class AttributeLayout
{
    private readonly (AttributeSet Set, string[] Names)[] sets;

    public AttributeLayout(Dictionary<string, AttributeSet>.ValueCollection sets)
    {
        this.sets = [.. sets.Select(set => (set, set.AttributeNames))];
        Attributes = [.. this.sets.SelectMany(entry => entry.Names, (entry, name) => entry.Set[name]).OfType<AttributeBase>()];
        for (int i = 0; i < Attributes.Length; i++)
            Indices[Attributes[i].Name] = i;
    }

    public AttributeBase[] Attributes { get; }

    public Dictionary<string, int> Indices { get; } = [];

    /// <summary>True if the entity still has the sets and attributes that this layout was built from.</summary>
    public bool Matches(Dictionary<string, AttributeSet>.ValueCollection current)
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
