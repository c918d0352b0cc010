using System.Text.Json;

namespace Engine.Application;

/// <summary>Objects as JSON text and back, by their fields.</summary>
public static class Json
{
    /// <summary>The text of a value; an indent of 0 gives one line.</summary>
    public static string Write(object? value, JsonStyle style = JsonStyle.Fields, int indent = 0) =>
        JsonSerializer.Serialize(value, value?.GetType() ?? typeof(object), Options(style, indent));

    /// <summary>The value of a text; empty text is null, a broken one throws <see cref="JsonException"/>.</summary>
    public static T? Read<T>(string text, JsonStyle style = JsonStyle.Fields) =>
        string.IsNullOrWhiteSpace(text) ? default : JsonSerializer.Deserialize<T>(text, Options(style));

    /// <summary>The same for a type known at run time.</summary>
    public static object? Read(Type type, string text, JsonStyle style = JsonStyle.Fields) =>
        string.IsNullOrWhiteSpace(text) ? null : JsonSerializer.Deserialize(text, type, Options(style));

    /// <summary>The options behind the other calls, for streams and documents.</summary>
    public static JsonSerializerOptions Options(JsonStyle style, int indent = 0) => JsonContracts.Options(style, indent);
}

/// <summary>Which members of a class JSON holds.</summary>
public enum JsonStyle
{
    /// <summary>Public fields.</summary>
    Fields,
    /// <summary>Also dictionaries, and public properties that can be read and written.</summary>
    Members,
}
