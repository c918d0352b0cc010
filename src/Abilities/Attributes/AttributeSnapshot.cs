using System.Collections;

namespace GAS.Runtime;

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
