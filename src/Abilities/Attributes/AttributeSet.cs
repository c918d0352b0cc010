namespace GAS.Runtime;

/// <summary>A group of related attributes, such as combat stats. The game's generated classes derive from it.</summary>
public abstract class AttributeSet
{
    protected AbilitySystemComponent? _owner;

    /// <summary>The attribute with this short name, or null.</summary>
    public abstract AttributeBase? this[string key] { get; }

    /// <summary>The short names of the attributes, always in the same order.</summary>
    public abstract string[] AttributeNames { get; }

    /// <summary>Sets the owner of the set and of each of its attributes.</summary>
    public abstract void SetOwner(AbilitySystemComponent owner);

    public void ChangeAttributeBase(string attributeShortName, float value) => this[attributeShortName]?.SetBaseValue(value);
}
