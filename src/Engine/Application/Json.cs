using System.Text.Json;

namespace Engine.Application;

/// <summary>JSON serialization of plain objects. Engine objects and delegates are skipped.</summary>
public static class Json
{
    /// <summary>Serializes a value by its runtime type; an indent of 0 writes a single line.</summary>
    public static string Write(object? value, JsonStyle style = JsonStyle.Fields, int indent = 0) =>
        JsonSerializer.Serialize(value, value?.GetType() ?? typeof(object), Options(style, indent));

    /// <summary>Deserializes JSON. Blank text returns the default value; malformed text throws <see cref="JsonException"/>.</summary>
    public static T? Read<T>(string text, JsonStyle style = JsonStyle.Fields) =>
        string.IsNullOrWhiteSpace(text) ? default : JsonSerializer.Deserialize<T>(text, Options(style));

    /// <summary>Deserializes JSON into <paramref name="type"/>. Blank text returns null; malformed text throws <see cref="JsonException"/>.</summary>
    public static object? Read(Type type, string text, JsonStyle style = JsonStyle.Fields) =>
        string.IsNullOrWhiteSpace(text) ? null : JsonSerializer.Deserialize(text, type, Options(style));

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
