using System.Collections;
using System.Reflection;

namespace KXSDK.Common;

/// <summary>Base class of the records exchanged with the native side. Their public properties are serialized.</summary>
public class KVObject
{
    /// <summary>Overrides for JSON keys, by camelCase property name.</summary>
    public static Dictionary<string, string> PropertyMaps { get; } = [];

    /// <summary>Returns the non-null properties, keyed by their camelCase names.</summary>
    public Dictionary<string, object?> ToDictionary()
    {
        var members = new Dictionary<string, object?>();
        foreach (PropertyInfo property in RecordProperties.Of(GetType()))
        {
            if (!RecordProperties.HasPublicGetter(property) || property.GetValue(this) is not { } value)
                continue;
            string name = char.ToLowerInvariant(property.Name[0]) + property.Name[1..];
            members[PropertyMaps.GetValueOrDefault(name, name)] = Plain(value);
        }

        return members;
    }

    public string ToJSON() => KXJson.Write(ToDictionary());

    private static object? Plain(object value) => value switch
    {
        KVObject record => record.ToDictionary(),
        Enum member => Convert.ToInt32(member),
        IList list when list.GetType().IsGenericType =>
            list.Cast<object?>().Select(element => element is KVObject record ? record.ToDictionary() : element).ToList(),
        _ => value,
    };
}
