namespace GAS.Runtime;

/// <summary>Lookup tables that the game registers once at startup.</summary>
public static class GasCache
{
    public static void CacheAttributeSetName(Dictionary<Type, string> attrSetTypeToName) => AttributeSetUtil.Cache(attrSetTypeToName);
}
