using System.Collections;
using System.Reflection;

namespace KXSDK.Common;

/// <summary>Base of the records that travel to and from the native side. Their data are their public properties.</summary>
public class KVObject
{
    /// <summary>Keys that differ from the property's own, by the name with its first letter in lower case.</summary>
    public static Dictionary<string, string> PropertyMaps { get; } = [];

    /// <summary>The properties that have a value, each under its name with the first letter in lower case.</summary>
    public Dictionary<string, object?> ToDictionary()
    {
        var members = new Dictionary<string, object?>();
        foreach (PropertyInfo property in RecordProperties.Of(GetType()))
        {
            if (!RecordProperties.CanBeRead(property) || property.GetValue(this) is not { } value)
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
        IList list when list.GetType().IsGenericType => list.Cast<object?>().Select(element => element is KVObject record ? record.ToDictionary() : element).ToList(),
        _ => value,
    };
}
