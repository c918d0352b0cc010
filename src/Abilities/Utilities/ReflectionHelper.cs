using System.Reflection;
using GAS.General;

namespace GAS.Runtime;

/// <summary>
/// Reads the attribute and tag tables of the game's generated code by reflection. Results are cached, so load the game's code first.
/// </summary>
public static class ReflectionHelper
{
    private const string AttributeLibrary = "GAttrSetLib";
    private const string TagLibrary = "GTagLib";

    private static string[]? attributeSetNames, attributeNames;
    private static AttributeBase?[]? attributes;
    private static GameplayTag[]? gameplayTags;
    private static Dictionary<string, AttributeBase>? attributesByName;

    static ReflectionHelper() => App.Ended += static () =>
    {
        attributeSetNames = null;
        attributeNames = null;
        attributes = null;
        gameplayTags = null;
        attributesByName = null;
    };

    public static IReadOnlyList<string> AttributeSetNames => attributeSetNames ??= LoadAttributeSetNames();

    public static IReadOnlyList<string> AttributeNames => attributeNames ??= LoadAttributeNames();

    /// <summary>A sample instance of every attribute; an entry is null if the class of its set isn't found.</summary>
    public static IReadOnlyList<AttributeBase?> Attributes => attributes ??= LoadAttributes();

    public static IReadOnlyList<GameplayTag> GameplayTags => gameplayTags ??= LoadTags();

    public static AttributeBase? GetAttribute(string attributeFullName)
    {
        if (attributesByName == null)
        {
            attributesByName = [];
            foreach (AttributeBase? attribute in Attributes)
            {
                if (attribute != null)
                    attributesByName[attribute.Name] = attribute;
            }
        }

        return attributesByName.GetValueOrDefault(attributeFullName);
    }

    public static AttributeBase? GetAttribute(string attrSetName, string attrName) => GetAttribute($"{attrSetName}.{attrName}");

    /// <summary>Creates a new instance of the set and returns its attribute, or null if either doesn't exist.</summary>
    public static AttributeBase? LoadAttribute(string attrSetName, string attrName)
    {
        string name = "GAS.Runtime." + attrSetName;
        if (TypeUtil.FindTypeInAllAssemblies(name) is { } type)
            return (Activator.CreateInstance(type) as AttributeSet)?[attrName];
        Log.Error($"[MIR] attr set Type '{name}' not found. Please generate the GAttrSetLib CODE first!");
        return null;
    }

    public static string[] LoadAttributeSetNames() =>
        Read<Dictionary<string, Type>>(AttributeLibrary, "AttrSetTypeDict", "Dictionary<string, Type>")?.Keys.ToArray() ?? [];

    public static string[] LoadAttributeNames() =>
        Read<List<string>>(AttributeLibrary, "AttributeFullNames", "List<string>")?.ToArray() ?? [];

    public static AttributeBase?[] LoadAttributes()
    {
        var loaded = new List<AttributeBase?>();
        foreach (string name in AttributeNames)
        {
            if (AttributePath.Of(name) is { } path)
                loaded.Add(LoadAttribute(path.Set, path.Attribute));
        }

        return [.. loaded];
    }

    public static GameplayTag[] LoadTags() =>
        Read<Dictionary<string, GameplayTag>>(TagLibrary, "TagMap", "Dictionary<string, GameplayTag>")?.Values.ToArray() ?? [];

    private static T? Read<T>(string library, string field, string kind) where T : class
    {
        if (TypeUtil.FindTypeInAllAssemblies("GAS.Runtime." + library) is not { } type)
        {
            Log.Error($"[MIR] Type '{library}' not found. Please generate the {(library == TagLibrary ? "TAGS" : library)} CODE first!");
            return null;
        }

        if (type.GetField(field, BindingFlags.Public | BindingFlags.Static) is not { } found)
        {
            Log.Error($"[MIR] Field \"{field}\" not found in {library}!");
            return null;
        }

        if (found.GetValue(null) is T table)
            return table;
        Log.Error($"[MIR] Field \"{field}\" is not a {kind} in {library}!");
        return null;
    }
}
