using Outpost;

// The ability system finds this class and the two below by name and namespace.
namespace GAS.Runtime;

/// <summary>A fighter's attributes: health, mana and attack.</summary>
public sealed class AS_Fight : AttributeSet
{
    private readonly Dictionary<string, AttributeBase> attributes = new()
    {
        ["HP"] = Limited("HP", Fighter.MaxHealth),
        ["MP"] = Limited("MP", Fighter.MaxMana),
        ["ATK"] = new("AS_Fight", "ATK", 16, minValue: 0),
    };

    public AS_Fight() => AttributeNames = [.. attributes.Keys];

    public override string[] AttributeNames { get; }

    public override AttributeBase? this[string key] => attributes.GetValueOrDefault(key);

    public override void SetOwner(AbilitySystemComponent owner)
    {
        _owner = owner;
        foreach (AttributeBase attribute in attributes.Values)
            attribute.SetOwner(owner);
    }

    /// <summary>An attribute that starts at its maximum and is clamped to it.</summary>
    private static AttributeBase Limited(string name, float most)
    {
        var attribute = new AttributeBase("AS_Fight", name, most, minValue: 0, maxValue: most);
        attribute.RegisterPreBaseValueChange((_, value) => Math.Clamp(value, 0, most));
        return attribute;
    }
}

public static class GAttrSetLib
{
    public static Dictionary<string, Type> AttrSetTypeDict = new() { ["AS_Fight"] = typeof(AS_Fight) };
    public static List<string> AttributeFullNames = ["AS_Fight.HP", "AS_Fight.MP", "AS_Fight.ATK"];
}

public static class GTagLib
{
    public static Dictionary<string, GameplayTag> TagMap = ((string[])
        ["State.Beaten", "State.Warded", "State.Debuff", "State.Debuff.Burning", "State.Debuff.Chilled", "State.Debuff.Stunned"])
        .ToDictionary(name => name, name => new GameplayTag(name));
}
