namespace GAS.Runtime;

/// <summary>What the game hands over once at its start.</summary>
public static class GasCache
{
    public static void CacheAttributeSetName(Dictionary<Type, string> attrSetTypeToName) => AttributeSetUtil.Cache(attrSetTypeToName);
}
