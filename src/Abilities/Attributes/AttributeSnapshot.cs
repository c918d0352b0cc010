using System.Collections;

namespace GAS.Runtime;

/// <summary>
/// The current values of an entity's attributes at one moment, by full name. It shares the values that haven't changed with earlier snapshots, because every
/// hit takes one and usually changes a single attribute.
/// </summary>
internal sealed class AttributeSnapshot : IReadOnlyDictionary<string, float>
{
    public static readonly AttributeSnapshot Empty = new(new AttributeLayout(new Dictionary<string, AttributeSet>().Values));

    private readonly AttributeLayout layout;
    private readonly float[] shared;
    private readonly Change[] changes;

    public AttributeSnapshot(AttributeLayout layout)
    {
        this.layout = layout;
        shared = Array.ConvertAll(layout.Attributes, static attribute => attribute.CurrentValue);
        changes = [];
    }

    private AttributeSnapshot(AttributeSnapshot earlier, Change[] changes) => (layout, shared, this.changes) = (earlier.layout, earlier.shared, changes);

    public int Count => layout.Indices.Count;

    public IEnumerable<string> Keys => layout.Indices.Keys;

    public IEnumerable<float> Values => layout.Indices.Values.Select(ValueAt);

    public float this[string key] =>
        TryGetValue(key, out float value) ? value : throw new KeyNotFoundException($"The entity had no attribute \"{key}\" when the effect was applied.");

    /// <summary>Returns this snapshot if the attributes still have its values, else a new one.</summary>
    public AttributeSnapshot Update()
    {
        AttributeBase[] attributes = layout.Attributes;
        int count = 0;
        for (int i = 0; i < attributes.Length; i++)
        {
            if (!attributes[i].CurrentValue.Equals(shared[i]))
                count++;
        }

        if (count == changes.Length && AreChangesCurrent())
            return this;
        // Beyond that, a new array is smaller.
        if (2 * count >= shared.Length)
            return new AttributeSnapshot(layout);
        var latest = new Change[count];
        for (int i = 0, next = 0; next < count; i++)
        {
            float value = attributes[i].CurrentValue;
            if (!value.Equals(shared[i]))
                latest[next++] = new Change(i, value);
        }

        return new AttributeSnapshot(this, latest);
    }

    public bool ContainsKey(string key) => layout.Indices.ContainsKey(key);

    public bool TryGetValue(string key, out float value)
    {
        bool found = layout.Indices.TryGetValue(key, out int index);
        value = found ? ValueAt(index) : 0;
        return found;
    }

    public IEnumerator<KeyValuePair<string, float>> GetEnumerator()
    {
        foreach ((string name, int index) in layout.Indices)
            yield return new(name, ValueAt(index));
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private bool AreChangesCurrent()
    {
        foreach (Change change in changes)
        {
            if (!layout.Attributes[change.Index].CurrentValue.Equals(change.Value))
                return false;
        }

        return true;
    }

    private float ValueAt(int index)
    {
        foreach (Change change in changes)
        {
            if (change.Index == index)
                return change.Value;
        }

        return shared[index];
    }

    private readonly record struct Change(int Index, float Value);
}
