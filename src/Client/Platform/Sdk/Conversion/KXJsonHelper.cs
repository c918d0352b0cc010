/*
 * Parses text into a JsonElement and unpacks it recursively: ConvertJsonValue handles one value
 * and calls ConvertToDictionary for objects, which calls it back for each member.
 */
using System.Text.Json;
using Engine.Application;

namespace KXSDK.Common;

/// <summary>Pretty-prints objects as JSON, and parses JSON into dictionaries, lists and primitives.</summary>
public static class KXJsonHelper
{
    private const int Indent = 4;

    public static string ToPrettyJson(object? obj) => Json.Write(obj, JsonStyle.Members, Indent);

    /// <summary>Parses JSON. Logs a warning and returns null if it is invalid.</summary>
    public static object? ParseJson(string? json)
    {
        try
        {
            return ConvertJsonValue(Json.Read<JsonElement>(json ?? "", JsonStyle.Members));
        }
        catch (JsonException e)
        {
            Log.Warning($"Ignoring invalid JSON: {e.Message}");
            return null;
        }
    }

    /// <summary>
    /// Numbers take the first type that fits: 5 becomes int, 5000000000 long and 1.5 double.
    /// Callers must therefore not cast to one fixed type, unlike with KXJson, whose integers are
    /// 64-bit.
    /// </summary>
    public static object? ConvertJsonValue(JsonElement value) => value.ValueKind switch
    {
        JsonValueKind.Object => ConvertToDictionary(value),
        JsonValueKind.Array => value.EnumerateArray().Select(ConvertJsonValue).ToList(),
        JsonValueKind.String => value.GetString(),
        JsonValueKind.Number when value.TryGetInt32(out int number) => number,
        JsonValueKind.Number when value.TryGetInt64(out long number) => number,
        JsonValueKind.Number => value.GetDouble(),
        JsonValueKind.True => true,
        JsonValueKind.False => false,
        _ => null,
    };

    /// <summary>
    /// The element must be a JSON object, or EnumerateObject throws. Assigning through the indexer
    /// lets a repeated name overwrite the earlier value, where Add would throw.
    /// </summary>
    public static Dictionary<string, object?> ConvertToDictionary(JsonElement jsonData)
    {
        var members = new Dictionary<string, object?>();
        foreach (JsonProperty member in jsonData.EnumerateObject())
            members[member.Name] = ConvertJsonValue(member.Value);
        return members;
    }
}
