using System.Collections;

namespace GAS.Runtime;

/// <summary>The current values of an entity's attributes at one moment, by full name.</summary>
internal sealed class AttributeSnapshot(AttributeLayout layout) : IReadOnlyDictionary<string, float>
{
    public static readonly AttributeSnapshot Empty = new(new AttributeLayout(new Dictionary<string, AttributeSet>().Values));

    private readonly float[] values = Array.ConvertAll(layout.Attributes, static attribute => attribute.CurrentValue);

    public int Count => layout.Indices.Count;

    public IEnumerable<string> Keys => layout.Indices.Keys;

    public IEnumerable<float> Values => layout.Indices.Values.Select(index => values[index]);

    public float this[string key] =>
        TryGetValue(key, out float value) ? value : throw new KeyNotFoundException($"The entity had no attribute \"{key}\" when the effect was applied.");

    public bool ContainsKey(string key) => layout.Indices.ContainsKey(key);

    public bool TryGetValue(string key, out float value)
    {
        bool found = layout.Indices.TryGetValue(key, out int index);
        value = found ? values[index] : 0;
        return found;
    }

    public IEnumerator<KeyValuePair<string, float>> GetEnumerator()
    {
        foreach ((string name, int index) in layout.Indices)
            yield return new(name, values[index]);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
