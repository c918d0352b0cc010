namespace GAS.Runtime;

/// <summary>An attribute set assembled at run time.</summary>
public class CustomAttrSet : AttributeSet
{
    private readonly Dictionary<string, AttributeBase> attributes = [];
    private string[] names = [];

    public override string[] AttributeNames => names;

    /// <summary>Finds an attribute by its full name or, failing that, its short name; null if there is none.</summary>
    public override AttributeBase? this[string key]
    {
        get
        {
            if (attributes.TryGetValue(key, out AttributeBase? found))
                return found;
            foreach (AttributeBase attribute in attributes.Values)
            {
                if (attribute.ShortName == key)
                    return attribute;
            }

            return null;
        }
    }

    public void AddAttribute(AttributeBase attribute)
    {
        if (attributes.TryAdd(attribute.Name, attribute))
            CacheNames();
    }

    public void RemoveAttribute(AttributeBase attribute)
    {
        if (attributes.Remove(attribute.Name))
            CacheNames();
    }

    public override void SetOwner(AbilitySystemComponent owner)
    {
        _owner = owner;
        foreach (AttributeBase attribute in attributes.Values)
            attribute.SetOwner(owner);
    }

    private void CacheNames() => names = [.. attributes.Values.Select(attribute => attribute.ShortName)];
}
