/*
 * Fills records by reflection, matching JSON keys to property names. ModelObject finds the
 * property for each key, and Set converts the value by its shape: nested objects go back to
 * ModelObject, lists to ListOf, and the rest to ConvertObject. ConvertObject falls back to
 * ConvertToObject for types that Convert.ChangeType can't produce. A failed conversion costs one
 * property, not the record.
 */
using System.Collections;
using System.ComponentModel;
using System.Globalization;
using System.Reflection;
using Engine.Application;

namespace KXSDK.Common;

/// <summary>Converts parsed JSON from the native side into <see cref="KVObject"/> records.</summary>
public static class Dictionary_KVObject
{
    /// <summary>
    /// Creates a record and fills it from the dictionary, skipping unknown keys and unusable values. Returns null if the type isn't a
    /// <see cref="KVObject"/>.
    /// </summary>
    public static object? ModelObject(this Dictionary<string, object?>? dict, Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        if (!typeof(KVObject).IsAssignableFrom(type))
            return null;
        object record = Activator.CreateInstance(type)!;
        foreach (var (key, value) in dict ?? [])
        {
            // Null values are skipped, so the property keeps what the constructor gave it. The
            // length check protects key[0] in PropertyName.
            if (key.Length > 0 && value != null && RecordProperties.Find(type, PropertyName(key)) is { } property
                && RecordProperties.HasPublicSetter(property))
                Set(record, property, value);
        }

        return record;
    }

    /// <summary>
    /// Reverses the naming of KVObject.ToDictionary. If PropertyMaps holds "userId" = "uid", the
    /// key "uid" becomes "userId" and then "UserId".
    /// </summary>
    private static string PropertyName(string key)
    {
        foreach (var (name, renamed) in KVObject.PropertyMaps)
        {
            if (renamed == key)
                key = name;
        }

        return char.ToUpperInvariant(key[0]) + key[1..];
    }

    private static void Set(object record, PropertyInfo property, object value)
    {
        // The value is converted before the setter runs, so a conversion error leaves the property
        // untouched and the loop in ModelObject goes on.
        try
        {
            property.SetValue(record, value switch
            {
                Dictionary<string, object?> members when typeof(KVObject).IsAssignableFrom(property.PropertyType) =>
                    ModelObject(members, property.PropertyType),
                List<object?> elements => ListOf(elements, property.PropertyType),
                _ => ConvertObject(value, property.PropertyType),
            });
        }
        catch (Exception e) when (e is ArgumentException or FormatException or InvalidCastException or NotSupportedException or OverflowException)
        {
            Log.Warning($"Can't convert {value.GetType().Name} for {property.DeclaringType!.Name}.{property.Name}; the property is left unchanged.");
        }
    }

    private static object ListOf(List<object?> elements, Type type)
    {
        // A property that can hold List<object?> gets the parsed list itself, not a copy.
        if (type.IsInstanceOfType(elements))
            return elements;
        if (!type.IsGenericType || Activator.CreateInstance(type) is not IList list)
            throw new ArgumentException($"{type} is not a list type.");
        Type wanted = type.GetGenericArguments()[0];
        bool areRecords = typeof(KVObject).IsAssignableFrom(wanted);
        foreach (object? element in elements)
        {
            // Plain elements keep their positions: for List<int>, null becomes 0. In a record
            // list, elements that aren't objects are dropped, so the result can be shorter than
            // the input.
            if (!areRecords)
                list.Add(ConvertObject(element, wanted));
            else if (element is Dictionary<string, object?> members)
                list.Add(ModelObject(members, wanted));
        }

        return list;
    }

    private static object? ConvertObject(object? obj, Type? type)
    {
        if (type == null)
            return obj;
        Type? inner = Nullable.GetUnderlyingType(type);
        // The result for null or inconvertible input: the default for a plain value type,
        // otherwise null. "abc" for an int property thus stores 0, without a warning.
        object? missing = type.IsValueType && inner == null ? Activator.CreateInstance(type) : null;
        if (obj == null)
            return missing;
        if (type.IsInstanceOfType(obj))
            return obj;

        Type wanted = inner ?? type;
        if (wanted.IsEnum)
        {
            string text = KXJson.Text(obj)!;
            // Empty text means null only for a nullable enum. Otherwise Enum.Parse throws, and Set
            // logs it.
            return text.Length == 0 && inner != null ? null : Enum.Parse(wanted, text);
        }

        if (!typeof(IConvertible).IsAssignableFrom(wanted))
            return ConvertToObject(obj, wanted);
        try
        {
            // JSON integers arrive as long: 5 fits an int, but 5000000000 overflows and yields the
            // missing value.
            return Convert.ChangeType(obj, wanted, CultureInfo.InvariantCulture);
        }
        catch (Exception e) when (e is FormatException or InvalidCastException or OverflowException)
        {
            return missing;
        }
    }

    /// <summary>
    /// Tries a type converter first, such as string to Guid, then copies properties of the same
    /// name into a new instance. If the type can't be created, the input is returned as is, and
    /// assigning it fails in Set.
    /// </summary>
    private static object ConvertToObject(object obj, Type type)
    {
        TypeConverter converter = TypeDescriptor.GetConverter(type);
        if (converter.CanConvertFrom(obj.GetType()))
            return converter.ConvertFrom(null, CultureInfo.InvariantCulture, obj)!;
        if (type.IsAbstract || type.GetConstructor(Type.EmptyTypes) == null)
            return obj;
        object made = Activator.CreateInstance(type)!;
        foreach (PropertyInfo property in RecordProperties.Of(type).Where(RecordProperties.HasPublicSetter))
        {
            if (RecordProperties.Find(obj.GetType(), property.Name) is { } source && RecordProperties.HasPublicGetter(source))
                property.SetValue(made, ConvertObject(source.GetValue(obj), property.PropertyType));
        }

        return made;
    }
}
