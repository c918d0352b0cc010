namespace GAS.Runtime;

/// <summary>One life of a pooled entity as the effects see it that track its attributes: once it is over, each attribute keeps its last values.</summary>
internal sealed class TrackedLife(AbilitySystemComponent entity)
{
    private Dictionary<AttributeBase, AttributeValue>? lastValues;

    public bool IsOver => lastValues != null;

    public void End()
    {
        lastValues = [];
        foreach (AttributeSet set in entity.AttributeSetContainer.Sets.Values)
        {
            foreach (string name in set.AttributeNames)
                lastValues[set[name]!] = set[name]!.Value;
        }
    }

    public AttributeValue ValueOf(AttributeBase attribute) =>
        lastValues != null && lastValues.TryGetValue(attribute, out AttributeValue last) ? last : attribute.Value;
}
