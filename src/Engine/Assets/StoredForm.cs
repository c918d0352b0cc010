using System.Collections.Concurrent;
using System.Text.Json.Serialization;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>How a type's values are represented in content files.</summary>
internal enum StoredForm
{
    Record,
    Reference,
    Converted,
    Text,
    Boolean,
    Character,
    Enumeration,
    Number,
    Numbers,
    Matrix,
    Layers,
    Curve,
    Gradient,
    Signal,
    Array,
    List,
}

/// <summary>Determines and caches the <see cref="StoredForm"/> of each type.</summary>
internal static class StoredForms
{
    private static readonly ConcurrentDictionary<Type, StoredForm> known = new();

    public static StoredForm Of(Type type) => known.GetOrAdd(type, static type => Find(Nullable.GetUnderlyingType(type) ?? type));

    private static StoredForm Find(Type type)
    {
        if (typeof(EngineObject).IsAssignableFrom(type))
            return StoredForm.Reference;
        // Engine types keep their content format even if they have a JsonConverter, as LayerSet does.
        if (type.Assembly != typeof(StoredForm).Assembly && type.IsDefined(typeof(JsonConverterAttribute), inherit: true))
            return StoredForm.Converted;
        if (type.IsEnum)
            return StoredForm.Enumeration;
        if (typeof(SignalBase).IsAssignableFrom(type))
            return StoredForm.Signal;
        if (type.IsArray)
            return StoredForm.Array;
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return StoredForm.List;
        if (NumberForm.Find(type) != null)
            return StoredForm.Numbers;
        return type == typeof(string) ? StoredForm.Text
            : type == typeof(bool) ? StoredForm.Boolean
            : type == typeof(char) ? StoredForm.Character
            : type.IsPrimitive || type == typeof(decimal) ? StoredForm.Number
            : type == typeof(Matrix4) ? StoredForm.Matrix
            : type == typeof(LayerSet) ? StoredForm.Layers
            : type == typeof(Curve) ? StoredForm.Curve
            : type == typeof(Gradient) ? StoredForm.Gradient
            : StoredForm.Record;
    }
}
