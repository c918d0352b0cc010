namespace GAS.Runtime;

/// <summary>The attributes of one kind, such as all those of a fighter. The game's generated classes derive from it.</summary>
public abstract class AttributeSet
{
    protected AbilitySystemComponent? _owner;

    /// <summary>The attribute of this short name.</summary>
    public abstract AttributeBase? this[string key] { get; }

    /// <summary>Their short names, always in the same order.</summary>
    public abstract string[] AttributeNames { get; }

    /// <summary>Tells the set and each of its attributes who carries them.</summary>
    public abstract void SetOwner(AbilitySystemComponent owner);

    public void ChangeAttributeBase(string attributeShortName, float value) => this[attributeShortName]?.SetBaseValue(value);
}
