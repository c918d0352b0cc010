namespace GAS.Runtime;

/// <summary>An entity's attribute sets, with the aggregators that compute their current values.</summary>
public class AttributeSetContainer(AbilitySystemComponent owner)
{
    private readonly Dictionary<string, AttributeSet> sets = [];
    private readonly Dictionary<AttributeBase, AttributeAggregator> aggregators = new(ReferenceEqualityComparer.Instance);
    private AttributeLayout? layout;

    /// <summary>The sets, keyed by set name.</summary>
    public Dictionary<string, AttributeSet> Sets => sets;

    public void AddAttributeSet<T>() where T : AttributeSet => AddAttributeSet(typeof(T));

    /// <summary>Creates and adds a set of this type. Does nothing if a set with its name exists.</summary>
    public void AddAttributeSet(Type attrSetType)
    {
        string name = AttributeSetUtil.AttributeSetName(attrSetType);
        if (sets.ContainsKey(name))
            return;
        var set = (AttributeSet)Activator.CreateInstance(attrSetType)!;
        sets.Add(name, set);
        foreach (string shortName in set.AttributeNames)
        {
            AttributeBase attribute = set[shortName]!;
            if (aggregators.ContainsKey(attribute))
                continue;
            var aggregator = new AttributeAggregator(attribute, owner);
            // Effects that the owner already has count from their next change on.
            if (owner.Enabled)
                attribute.Aggregator = aggregator;
            aggregators.Add(attribute, aggregator);
        }

        set.SetOwner(owner);
    }

    public void RemoveAttributeSet<T>() where T : AttributeSet
    {
        string name = AttributeSetUtil.AttributeSetName(typeof(T));
        if (!sets.TryGetValue(name, out AttributeSet? set))
            return;
        foreach (string shortName in set.AttributeNames)
        {
            if (aggregators.Remove(set[shortName]!, out AttributeAggregator? aggregator))
                aggregator.Disable();
        }

        sets.Remove(name);
    }

    public bool TryGetAttributeSet<T>([NotNullWhen(true)] out T? attributeSet) where T : AttributeSet
    {
        bool found = sets.TryGetValue(AttributeSetUtil.AttributeSetName(typeof(T)), out AttributeSet? set);
        attributeSet = (T?)set;
        return found;
    }

    // These getters return null if the set or the attribute doesn't exist.
    public AttributeValue? GetAttributeAttributeValue(string attrSetName, string attrShortName) => Find(attrSetName, attrShortName)?.Value;

    public CalculateMode? GetAttributeCalculateMode(string attrSetName, string attrShortName) => Find(attrSetName, attrShortName)?.CalculateMode;

    public float? GetAttributeBaseValue(string attrSetName, string attrShortName) => Find(attrSetName, attrShortName)?.BaseValue;

    public float? GetAttributeCurrentValue(string attrSetName, string attrShortName) => Find(attrSetName, attrShortName)?.CurrentValue;

    /// <summary>Returns the current value for a full name, "Set.Attribute", or null if there is no such attribute.</summary>
    public float? GetAttributeCurrentValue(string? attrSetAndShortName) =>
        AttributePath.Of(attrSetAndShortName) is { } path ? GetAttributeCurrentValue(path.Set, path.Attribute) : null;

    /// <summary>Returns a new dictionary of all current values, keyed by full name.</summary>
    public Dictionary<string, float> Snapshot() => new(TakeSnapshot());

    /// <summary>A cheaper <see cref="Snapshot"/> without the dictionary; every effect application takes one or two.</summary>
    internal AttributeSnapshot TakeSnapshot()
    {
        if (layout == null || !layout.Matches(sets.Values))
            layout = new AttributeLayout(sets.Values);
        return new AttributeSnapshot(layout);
    }

    internal AttributeBase? Find(string attrSetName, string attrShortName) =>
        sets.TryGetValue(attrSetName, out AttributeSet? set) ? set[attrShortName] : null;

    internal void Enable()
    {
        foreach (AttributeAggregator aggregator in aggregators.Values)
            aggregator.Enable();
    }

    internal void Disable()
    {
        foreach (AttributeAggregator aggregator in aggregators.Values)
            aggregator.Disable();
    }

    /// <summary>Recomputes all attributes after the owner's effects have changed.</summary>
    internal void EffectsChanged()
    {
        foreach (AttributeAggregator aggregator in aggregators.Values)
            aggregator.EffectsChanged();
    }
}
