using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Engine.Application;

/// <summary>
/// Deserializes what services and other players send. A member that can't be read keeps its default, and an element that can't be read
/// is left out of its list or dictionary. Only a dictionary of records keeps its key, with null. One warning names them.
/// </summary>
internal sealed class ReceivedJson
{
    private const int MaxLoggedProblems = 5, MaxLoggedLength = 80;

    public static readonly JsonDocumentOptions DocumentOptions = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    private static readonly JsonElement emptyObject = JsonElement.Parse("{}"), emptyArray = JsonElement.Parse("[]");
    private static readonly ConcurrentDictionary<JsonTypeInfo, Dictionary<string, JsonPropertyInfo>> members = new();

    private readonly JsonSerializerOptions options;
    private readonly List<string> problems = [];
    private int problemCount;

    private ReceivedJson(JsonStyle style) => options = JsonContracts.Options(style, indent: 0);

    /// <summary>Throws <see cref="JsonException"/> if the text isn't JSON, or its outermost value can't be read as the type.</summary>
    public static object? Read(Type type, string text, JsonStyle style)
    {
        using JsonDocument document = JsonDocument.Parse(JsonText.ReplaceUnpairedSurrogates(text), DocumentOptions);
        JsonElement root = document.RootElement;
        if (root.ValueKind == JsonValueKind.Null)
            return null;
        var reader = new ReceivedJson(style);
        if (!reader.TryRead(root, type, out object? value))
            throw new JsonException($"Expected {NameOf(type)}, found {root.ValueKind}.");
        if (reader.problemCount > 0)
            Log.Warning($"Left out {reader.problemCount} unreadable values of a received {NameOf(type)}: {string.Join("; ", reader.problems)}");
        return value;
    }

    private static bool IsSimple(Type type) =>
        type == typeof(string) || type.IsPrimitive && type != typeof(char) || type.IsEnum && !type.IsDefined(typeof(JsonConverterAttribute), inherit: false);

    /// <summary>Whether the value stands for "not set".</summary>
    private static bool IsBlank(JsonElement json, Type type) =>
        json.ValueKind == JsonValueKind.Null
        || json.ValueKind == JsonValueKind.String && type != typeof(string) && type != typeof(object) && string.IsNullOrWhiteSpace(json.GetString());

    /// <summary>Script languages with one type for both write an empty map as [], or an empty list as {}.</summary>
    private static bool IsEmptyOfOtherKind(JsonElement json, JsonTypeInfoKind kind) =>
        kind == JsonTypeInfoKind.Dictionary && json.ValueKind == JsonValueKind.Array && json.GetArrayLength() == 0
        || kind == JsonTypeInfoKind.Enumerable && json.ValueKind == JsonValueKind.Object && json.GetPropertyCount() == 0;

    private bool TryRead(JsonElement json, Type type, out object? value)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(object))
        {
            value = json.Deserialize(options.GetTypeInfo(type));
            return true;
        }

        if (IsSimple(type))
            return TryReadSimple(json, type, out value);

        JsonTypeInfo info = options.GetTypeInfo(type);
        if (IsEmptyOfOtherKind(json, info.Kind))
            json = info.Kind == JsonTypeInfoKind.Dictionary ? emptyObject : emptyArray;
        value = (info.Kind, json.ValueKind) switch
        {
            (JsonTypeInfoKind.Object, JsonValueKind.Object) when info.CreateObject != null => ReadObject(json, info),
            (JsonTypeInfoKind.Dictionary, JsonValueKind.Object) when info.CreateObject?.Invoke() is IDictionary map => ReadMap(json, info, map),
            (JsonTypeInfoKind.Enumerable, JsonValueKind.Array) when type.IsArray => ReadArray(json, info),
            (JsonTypeInfoKind.Enumerable, JsonValueKind.Array) when info.CreateObject?.Invoke() is IList list => ReadList(json, info, list),
            _ => ReadStrictly(json, info),
        };
        return value != null;
    }

    private object ReadObject(JsonElement json, JsonTypeInfo info)
    {
        object record = info.CreateObject!();
        Dictionary<string, JsonPropertyInfo> byName = members.GetOrAdd(info, static info => info.Properties.ToDictionary(member => member.Name));
        foreach (JsonProperty property in json.EnumerateObject())
        {
            if (!byName.TryGetValue(property.Name, out JsonPropertyInfo? member) || member.Set == null || IsBlank(property.Value, member.PropertyType))
                continue;
            if (TryRead(property.Value, member.PropertyType, out object? value))
                member.Set(record, value);
            else
                AddProblem($"{NameOf(info.Type)}.{member.Name}", member.Name, property.Value);
        }

        return record;
    }

    private IDictionary ReadMap(JsonElement json, JsonTypeInfo info, IDictionary map)
    {
        Type elementType = info.ElementType!;
        foreach (JsonProperty property in json.EnumerateObject())
        {
            object? value = null;
            bool hasKey = TryParse(property.Name, info.KeyType!, out object? key);
            bool isReadable = hasKey && (IsBlank(property.Value, elementType) || TryRead(property.Value, elementType, out value));
            if (!isReadable)
                AddProblem($"{NameOf(info.Type)}[{property.Name}]", property.Name, property.Value);
            // An unreadable record becomes null, like a blank one: its key alone can tell that something exists.
            if (isReadable || hasKey && elementType.IsClass && elementType != typeof(string))
                map[key!] = value ?? (elementType.IsValueType ? Activator.CreateInstance(elementType) : null);
        }

        return map;
    }

    private IList ReadList(JsonElement json, JsonTypeInfo info, IList list)
    {
        Type elementType = info.ElementType!;
        foreach (JsonElement element in json.EnumerateArray())
        {
            if ((element.ValueKind != JsonValueKind.Null || elementType == typeof(object)) && TryRead(element, elementType, out object? value))
                list.Add(value);
            else
                AddProblem($"an element of {NameOf(info.Type)}", "", element);
        }

        return list;
    }

    private Array ReadArray(JsonElement json, JsonTypeInfo info)
    {
        IList elements = ReadList(json, info, new List<object?>());
        var array = Array.CreateInstance(info.ElementType!, elements.Count);
        elements.CopyTo(array, 0);
        return array;
    }

    private object? ReadStrictly(JsonElement json, JsonTypeInfo info)
    {
        try
        {
            return json.Deserialize(info);
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidOperationException)
        {
            // The caller reports the value that it leaves out.
            return null;
        }
    }

    private static bool TryReadSimple(JsonElement json, Type type, out object? value)
    {
        value = null;
        return json.ValueKind switch
        {
            JsonValueKind.String => TryParse(json.GetString()!, type, out value),
            JsonValueKind.Number or JsonValueKind.True or JsonValueKind.False => TryParse(json.GetRawText(), type, out value),
            _ => false,
        };
    }

    private static bool TryParse(string text, Type type, out object? value)
    {
        value = null;
        if (type == typeof(string))
            value = text;
        else if (type == typeof(double) && double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out double wide))
            value = wide;
        else if (type == typeof(float) && float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float narrow))
            value = narrow;
        else if (type.IsEnum && Enum.TryParse(type, text, out object? named))
            value = named;
        else if (bool.TryParse(text, out bool flag))
            value = type.IsEnum ? null : Convert.ChangeType(flag, type, CultureInfo.InvariantCulture);
        else if (JsonText.TryReadWhole(text, out decimal number))
            value = OfWhole(number, type);
        return value != null;
    }

    private static object? OfWhole(decimal number, Type type)
    {
        try
        {
            return type.IsEnum
                ? Enum.ToObject(type, Convert.ChangeType(number, Enum.GetUnderlyingType(type), CultureInfo.InvariantCulture))
                : Convert.ChangeType(number, type, CultureInfo.InvariantCulture);
        }
        catch (OverflowException)
        {
            // The caller reports the value that it leaves out.
            return null;
        }
    }

    private static string NameOf(Type type) =>
        type.IsGenericType ? $"{type.Name.Split('`')[0]}<{string.Join(", ", type.GetGenericArguments().Select(NameOf))}>" : type.Name;

    private void AddProblem(string place, string name, JsonElement json)
    {
        if (++problemCount > MaxLoggedProblems)
            return;
        string value = Secrets.Mask(name, json.GetRawText());
        problems.Add($"{place} = {(value.Length > MaxLoggedLength ? value[..MaxLoggedLength] + "…" : value)}");
    }
}
