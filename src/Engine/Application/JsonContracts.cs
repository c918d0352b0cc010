using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Engine.Application;

/// <summary>The rules of <see cref="Json"/>: which members, in which order, and what is forgiven in reading.</summary>
internal static class JsonContracts
{
    private static readonly ConcurrentDictionary<(JsonStyle, int), JsonSerializerOptions> made = new();
    private static readonly List<Type> leftOut = [];

    /// <summary>Types that JSON never holds, such as scene objects; told before the first use.</summary>
    public static void LeaveOut(Type type)
    {
        lock (leftOut)
        {
            if (!leftOut.Contains(type))
                leftOut.Add(type);
        }
    }

    public static JsonSerializerOptions Options(JsonStyle style, int indent) => made.GetOrAdd((style, indent), static key =>
    {
        var resolver = new DefaultJsonTypeInfoResolver();
        resolver.Modifiers.Add(info => ChooseMembers(info, key.Item1));
        return new JsonSerializerOptions
        {
            TypeInfoResolver = resolver,
            IncludeFields = true,
            NumberHandling = JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.AllowNamedFloatingPointLiterals,
            Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
            ReadCommentHandling = JsonCommentHandling.Skip,
            AllowTrailingCommas = true,
            WriteIndented = key.Item2 > 0,
            IndentSize = Math.Max(key.Item2, 0),
            Converters = { new TextReader(), new FreeReader() },
        };
    });

    private static void ChooseMembers(JsonTypeInfo info, JsonStyle style)
    {
        if (info.Kind != JsonTypeInfoKind.Object)
            return;
        List<JsonPropertyInfo> kept = info.Properties.Where(member => Belongs(member, style)).ToList();
        info.Properties.Clear();
        foreach (JsonPropertyInfo member in kept.OrderBy(member => Depth(((MemberInfo)member.AttributeProvider!).DeclaringType!))
            .ThenBy(member => member.AttributeProvider is PropertyInfo)
            .ThenBy(member => ((MemberInfo)member.AttributeProvider!).MetadataToken))
            info.Properties.Add(member);
    }

    private static bool Belongs(JsonPropertyInfo member, JsonStyle style)
    {
        if (IsLeftOut(member.PropertyType))
            return false;
        return member.AttributeProvider switch
        {
            FieldInfo field => !field.IsStatic && (style == JsonStyle.Members || !typeof(IDictionary).IsAssignableFrom(member.PropertyType)),
            PropertyInfo property => style == JsonStyle.Members && property.GetMethod?.IsPublic == true && property.SetMethod?.IsPublic == true,
            _ => false,
        };
    }

    private static bool IsLeftOut(Type type)
    {
        if (type.IsArray)
            return IsLeftOut(type.GetElementType()!);
        if (typeof(Delegate).IsAssignableFrom(type))
            return true;
        lock (leftOut)
            return leftOut.Exists(root => root.IsAssignableFrom(type)) || type.IsGenericType && type.GetGenericArguments().Any(IsLeftOut);
    }

    private static int Depth(Type type)
    {
        int depth = 0;
        for (Type? above = type.BaseType; above != null; above = above.BaseType)
            depth++;
        return depth;
    }

    /// <summary>Texts, also from numbers and truth values.</summary>
    private sealed class TextReader : JsonConverter<string>
    {
        public override string? Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => reader.TokenType switch
        {
            JsonTokenType.String => reader.GetString(),
            JsonTokenType.Number => System.Text.Encoding.UTF8.GetString(reader.HasValueSequence ? System.Buffers.BuffersExtensions.ToArray(reader.ValueSequence) : reader.ValueSpan),
            JsonTokenType.True => "true",
            JsonTokenType.False => "false",
            _ => throw new JsonException($"A text was expected, not {reader.TokenType}."),
        };

        public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);

        public override string ReadAsPropertyName(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => reader.GetString()!;

        public override void WriteAsPropertyName(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WritePropertyName(value);
    }

    /// <summary>Values whose kind only the text knows.</summary>
    private sealed class FreeReader : JsonConverter<object>
    {
        public override object? Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            switch (reader.TokenType)
            {
                case JsonTokenType.Null:
                    return null;
                case JsonTokenType.True:
                    return true;
                case JsonTokenType.False:
                    return false;
                case JsonTokenType.String:
                    return reader.GetString();
                case JsonTokenType.Number:
                    return reader.TryGetInt64(out long whole) ? (object)whole : reader.GetDouble();
                case JsonTokenType.StartArray:
                    var list = new List<object?>();
                    while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                        list.Add(Read(ref reader, type, options));
                    return list;
                case JsonTokenType.StartObject:
                    var map = new Dictionary<string, object?>();
                    while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
                    {
                        string key = reader.GetString()!;
                        reader.Read();
                        map[key] = Read(ref reader, type, options);
                    }

                    return map;
                default:
                    throw new JsonException($"Unexpected {reader.TokenType}.");
            }
        }

        public override void Write(Utf8JsonWriter writer, object value, JsonSerializerOptions options)
        {
            if (value.GetType() == typeof(object))
            {
                writer.WriteStartObject();
                writer.WriteEndObject();
            }
            else
            {
                JsonSerializer.Serialize(writer, value, value.GetType(), options);
            }
        }
    }
}
