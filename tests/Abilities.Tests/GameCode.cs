// Stands in for a game's generated code, which the ability system finds by class name.
namespace GAS.Runtime;

/// <summary>A fighter's attributes.</summary>
public sealed class AS_Fight : AttributeSet
{
    private readonly Dictionary<string, AttributeBase> attributes = new()
    {
        ["HP"] = new("AS_Fight", "HP", 100, minValue: 0, maxValue: 1000),
        ["MP"] = new("AS_Fight", "MP", 50),
        ["ATK"] = new("AS_Fight", "ATK", 10),
        ["Poise"] = new("AS_Fight", "Poise", 5),
        ["Rage"] = new("AS_Fight", "Rage", 0, supportedOperation: SupportedOperation.Add),
        ["Slow"] = new("AS_Fight", "Slow", 100, CalculateMode.MinValueOnly),
        ["Haste"] = new("AS_Fight", "Haste", 100, CalculateMode.MaxValueOnly),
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
}

public static class GAttrSetLib
{
    public static Dictionary<string, Type> AttrSetTypeDict = new() { ["AS_Fight"] = typeof(AS_Fight) };
    public static List<string> AttributeFullNames = ["AS_Fight.HP", "AS_Fight.Slow", "AS_Gone.X", "NoDot"];
}

public static class GTagLib
{
    public static Dictionary<string, GameplayTag> TagMap = new() { ["State.Stun"] = new("State.Stun") };
}
