using System.Text.Json;
using System.Text.Json.Nodes;

namespace Engine.Application;

/// <summary>JSON serialization of plain objects. Engine objects and delegates are skipped.</summary>
public static class Json
{
    /// <summary>Serializes a value by its runtime type; an indent of 0 writes a single line.</summary>
    public static string Write(object? value, JsonStyle style = JsonStyle.Fields, int indent = 0) =>
        JsonSerializer.Serialize(value, value?.GetType() ?? typeof(object), Options(style, indent));

    /// <summary>
    /// Deserializes JSON. Records and classes with properties need <see cref="JsonStyle.Members"/>.
    /// Blank text returns the default value; malformed text throws <see cref="JsonException"/>.
    /// </summary>
    public static T? Read<T>(string text, JsonStyle style = JsonStyle.Fields) =>
        string.IsNullOrWhiteSpace(text) ? default : JsonSerializer.Deserialize<T>(JsonText.ReplaceUnpairedSurrogates(text), Options(style));

    /// <summary>Deserializes JSON into <paramref name="type"/>. Blank text returns null; malformed text throws <see cref="JsonException"/>.</summary>
    public static object? Read(Type type, string text, JsonStyle style = JsonStyle.Fields) =>
        string.IsNullOrWhiteSpace(text) ? null : JsonSerializer.Deserialize(JsonText.ReplaceUnpairedSurrogates(text), type, Options(style));

    /// <summary>
    /// Deserializes what a service or another player sent, as leniently as it can be understood. Null and "" leave a member's default. A member
    /// that can't be read keeps its default, and an element that can't be read is left out of its list or dictionary. Only a dictionary of records
    /// keeps its key, with null. Both are logged.
    /// Blank text returns the default value; malformed text throws <see cref="JsonException"/>.
    /// </summary>
    public static T? ReadReceived<T>(string? text, JsonStyle style = JsonStyle.Fields) =>
        !string.IsNullOrWhiteSpace(text) && ReceivedJson.Read(typeof(T), text, style) is T value ? value : default;

    /// <summary>Parses what a service or another player sent into a tree. Blank text returns null; malformed text throws <see cref="JsonException"/>.</summary>
    public static JsonNode? ParseReceived(string? text) =>
        string.IsNullOrWhiteSpace(text) ? null : JsonNode.Parse(JsonText.ReplaceUnpairedSurrogates(text), documentOptions: ReceivedJson.DocumentOptions);

    /// <summary>Reads a whole number from a text of a service, however it is written: 3, 3.0 or 3e0. False also for one that the type can't hold.</summary>
    public static bool TryReadWhole<T>(string? text, out T number) where T : struct, IBinaryInteger<T>
    {
        number = default;
        if (!JsonText.TryReadWhole(text, out decimal value) || decimal.CreateSaturating(T.CreateSaturating(value)) != value)
            return false;
        number = T.CreateSaturating(value);
        return true;
    }

    /// <summary>The shared serializer options for a style, for use with streams and documents.</summary>
    public static JsonSerializerOptions Options(JsonStyle style, int indent = 0) => JsonContracts.Options(style, indent);
}

/// <summary>Selects which members of a class are serialized.</summary>
public enum JsonStyle
{
    /// <summary>Public fields, except dictionaries.</summary>
    Fields,
    /// <summary>Public fields, including dictionaries, and public read-write properties.</summary>
    Members,
}
