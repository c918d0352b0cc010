namespace GAS.Runtime;

/// <summary>The names of attribute sets.</summary>
public static class AttributeSetUtil
{
    static AttributeSetUtil() => App.Ended += static () => AttrSetNameCache = null;

    public static Dictionary<Type, string>? AttrSetNameCache { get; private set; }

    public static void Cache(Dictionary<Type, string> typeToName) => AttrSetNameCache = typeToName;

    /// <summary>What the game calls the set, else the name of its class.</summary>
    public static string AttributeSetName(Type attrSetType) =>
        AttrSetNameCache != null && AttrSetNameCache.TryGetValue(attrSetType, out string? name) ? name : attrSetType.Name;
}
