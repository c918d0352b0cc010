using System.Collections;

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

/// <summary>The current values of an entity's attributes at one moment, by full name.</summary>
internal sealed class AttributeSnapshot : IReadOnlyDictionary<string, float>
{
    public static readonly AttributeSnapshot Empty = new(new AttributeLayout(new Dictionary<string, AttributeSet>().Values));

    private readonly AttributeLayout layout;
    private readonly float[] values;

    public AttributeSnapshot(AttributeLayout layout)
    {
        this.layout = layout;
        AttributeBase[] attributes = layout.Attributes;
        values = new float[attributes.Length];
        for (int i = 0; i < values.Length; i++)
            values[i] = attributes[i].CurrentValue;
    }

    public int Count => layout.Places.Count;

    public IEnumerable<string> Keys => layout.Places.Keys;

    public IEnumerable<float> Values => layout.Places.Values.Select(place => values[place]);

    public float this[string key] =>
        TryGetValue(key, out float value) ? value : throw new KeyNotFoundException($"The entity had no attribute \"{key}\" when the effect was applied.");

    public bool ContainsKey(string key) => layout.Places.ContainsKey(key);

    public bool TryGetValue(string key, out float value)
    {
        bool found = layout.Places.TryGetValue(key, out int place);
        value = found ? values[place] : 0;
        return found;
    }

    public IEnumerator<KeyValuePair<string, float>> GetEnumerator()
    {
        foreach ((string name, int place) in layout.Places)
            yield return new(name, values[place]);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
