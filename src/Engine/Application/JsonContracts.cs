using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Engine.Application;

/// <summary>Builds the serializer options for <see cref="Json"/>: member selection, member order and lenient parsing.</summary>
internal static class JsonContracts
{
    private static readonly ConcurrentDictionary<(JsonStyle, int), JsonSerializerOptions> cache = new();

    public static JsonSerializerOptions Options(JsonStyle style, int indent) => cache.GetOrAdd((style, indent), static key =>
    {
        var resolver = new DefaultJsonTypeInfoResolver();
        resolver.Modifiers.Add(info => ChooseMembers(info, key.Item1));
        var options = new JsonSerializerOptions
        {
            TypeInfoResolver = resolver,
            IncludeFields = true,
            NumberHandling = JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.AllowNamedFloatingPointLiterals,
            Encoder = new MinimalJsonEncoder(),
            ReadCommentHandling = JsonCommentHandling.Skip,
            AllowTrailingCommas = true,
            WriteIndented = key.Item2 > 0,
            NewLine = "\n",
            IndentSize = Math.Max(key.Item2, 0),
            Converters = { new LenientStringConverter(), new EnumConverterFactory(), new UntypedValueConverter() },
        };
        // Until then, each GetTypeInfo builds a new contract.
        options.MakeReadOnly();
        return options;
    });

    public static bool IsIgnored(Type type) => typeof(IJsonIgnored).IsAssignableFrom(type) || typeof(Delegate).IsAssignableFrom(type);

    private static void ChooseMembers(JsonTypeInfo info, JsonStyle style)
    {
        if (info.Kind != JsonTypeInfoKind.Object)
            return;
        List<JsonPropertyInfo> kept = info.Properties.Where(member => IsSerialized(member, style)).ToList();
        info.Properties.Clear();
        // Fall back to a non-public parameterless constructor.
        if (info.CreateObject == null && info.Type.GetConstructor(BindingFlags.Instance | BindingFlags.NonPublic, []) != null)
            info.CreateObject = () => Activator.CreateInstance(info.Type, nonPublic: true)!;
        foreach (JsonPropertyInfo member in kept.OrderBy(member => Depth(((MemberInfo)member.AttributeProvider!).DeclaringType!))
            .ThenBy(member => member.AttributeProvider is PropertyInfo)
            .ThenBy(member => ((MemberInfo)member.AttributeProvider!).MetadataToken))
        {
            member.IsRequired = false;
            info.Properties.Add(member);
        }
    }

    private static bool IsSerialized(JsonPropertyInfo member, JsonStyle style)
    {
        if (ContainsType(member.PropertyType, IsIgnored))
            return false;
        return member.AttributeProvider switch
        {
            FieldInfo field => !field.IsStatic && (style == JsonStyle.Members || !ContainsType(member.PropertyType, IsMap)),
            PropertyInfo property => style == JsonStyle.Members && property.GetMethod?.IsPublic == true && property.SetMethod?.IsPublic == true,
            _ => false,
        };
    }

    /// <summary>Whether the type, its array element type or any of its generic arguments matches the predicate.</summary>
    private static bool ContainsType(Type type, Func<Type, bool> kind) =>
        kind(type) || type.IsArray && ContainsType(type.GetElementType()!, kind)
        || type.IsGenericType && type.GetGenericArguments().Any(part => ContainsType(part, kind));

    private static bool IsMap(Type type) =>
        typeof(IDictionary).IsAssignableFrom(type)
        || type.IsGenericType && type.GetGenericTypeDefinition() is var kind && (kind == typeof(IDictionary<,>) || kind == typeof(IReadOnlyDictionary<,>));

    private static int Depth(Type type)
    {
        int depth = 0;
        for (Type? above = type.BaseType; above != null; above = above.BaseType)
            depth++;
        return depth;
    }
}

/// <summary>Marks types that are never serialized to JSON, such as scene objects.</summary>
internal interface IJsonIgnored;
