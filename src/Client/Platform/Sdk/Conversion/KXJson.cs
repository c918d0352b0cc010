using System.Buffers;
using System.Collections;
using System.Globalization;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Engine.Application;

namespace KXSDK.Common;

/// <summary>Untyped JSON for the native bridge: dictionaries, lists, strings, booleans, 64-bit integers and doubles.</summary>
internal static class KXJson
{
    private static readonly JsonWriterOptions writerOptions = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, SkipValidation = true };

    /// <summary>Parses JSON. Logs a warning and returns null if it is invalid.</summary>
    public static object? Read(string? text)
    {
        try
        {
            return Json.ReadReceived<object>(text, JsonStyle.Members);
        }
        catch (JsonException e)
        {
            Log.Warning($"Ignoring invalid JSON: {e.Message}");
            return null;
        }
    }

    /// <summary>Parses a JSON object. Returns null for invalid JSON or any other kind of value.</summary>
    public static Dictionary<string, object?>? ReadObject(string? text) => Read(text) as Dictionary<string, object?>;

    /// <summary>Writes compact JSON. Enums are written by name, and unsupported types as strings.</summary>
    public static string Write(object? value)
    {
        var buffer = new ArrayBufferWriter<byte>();
        using (var writer = new Utf8JsonWriter(buffer, writerOptions))
            Write(writer, value);
        return Encoding.UTF8.GetString(buffer.WrittenSpan);
    }

    /// <summary>Converts a value to a string with the invariant culture; null stays null.</summary>
    public static string? Text(object? value) => value == null ? null : Convert.ToString(value, CultureInfo.InvariantCulture);

    /// <summary>Returns a member as a string. Throws <see cref="FormatException"/> if it is missing or null.</summary>
    public static string RequiredString(Dictionary<string, object?> members, string key) =>
        Text(members.GetValueOrDefault(key)) ?? throw new FormatException($"The member \"{key}\" is missing.");

    /// <summary>Parses an enum from its name or number. Undefined numbers are accepted.</summary>
    public static T ReadEnum<T>(object? value) where T : struct, Enum =>
        Enum.TryParse(Text(value), out T member) ? member : throw new FormatException($"\"{value}\" is not a valid {typeof(T).Name}.");

    private static void Write(Utf8JsonWriter writer, object? value)
    {
        switch (value)
        {
            case null:
                writer.WriteNullValue();
                break;
            case string text:
                writer.WriteStringValue(text);
                break;
            case bool flag:
                writer.WriteBooleanValue(flag);
                break;
            case Enum member:
                writer.WriteStringValue(member.ToString());
                break;
            case int or long or short or sbyte or byte or ushort or uint:
                writer.WriteNumberValue(Convert.ToInt64(value, CultureInfo.InvariantCulture));
                break;
            case ulong number:
                writer.WriteNumberValue(number);
                break;
            case float number when float.IsFinite(number):
                writer.WriteNumberValue(number);
                break;
            case double number when double.IsFinite(number):
                writer.WriteNumberValue(number);
                break;
            case decimal number:
                writer.WriteNumberValue(number);
                break;
            case IDictionary members:
                writer.WriteStartObject();
                foreach (DictionaryEntry member in members)
                {
                    writer.WritePropertyName(Text(member.Key)!);
                    Write(writer, member.Value);
                }

                writer.WriteEndObject();
                break;
            case IList elements:
                writer.WriteStartArray();
                foreach (object? element in elements)
                    Write(writer, element);
                writer.WriteEndArray();
                break;
            default:
                writer.WriteStringValue(Text(value));
                break;
        }
    }
}
