namespace GAS.Runtime;

/// <summary>Maps attribute set types to their names.</summary>
public static class AttributeSetUtil
{
    static AttributeSetUtil() => App.Ended += static () => AttrSetNameCache = null;

    public static Dictionary<Type, string>? AttrSetNameCache { get; private set; }

    public static void Cache(Dictionary<Type, string> typeToName) => AttrSetNameCache = typeToName;

    /// <summary>Returns the name that the game registered for the set type, or else the class name.</summary>
    public static string AttributeSetName(Type attrSetType) =>
        AttrSetNameCache != null && AttrSetNameCache.TryGetValue(attrSetType, out string? name) ? name : attrSetType.Name;
}
