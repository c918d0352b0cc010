using System.Reflection;

namespace KXSDK.Common;

/// <summary>Writes and reads JSON in the way that suits the type.</summary>
public static class KXJsonManager
{
    public static string ToJson<M>(M obj) => For(typeof(M)).ToJson(obj);

    public static M? FromJson<M>(string json) => For(typeof(M)).FromJson<M>(json);

    /// <summary>Whether the type or one of its bases is marked serializable.</summary>
    public static bool HasSerializableAnnotation(Type type)
    {
        for (Type? level = type; level != null && level != typeof(object); level = level.BaseType)
        {
            if (level.IsDefined(typeof(SerializableAttribute), inherit: false))
                return true;
        }

        return false;
    }

    /// <summary>Whether one of its public fields is a dictionary.</summary>
    public static bool HasDictionaryField(Type type) =>
        Array.Exists(type.GetFields(), field => field.FieldType.IsGenericType && field.FieldType.GetGenericTypeDefinition() == typeof(Dictionary<,>));

    /// <summary>Whether its first public property can be read and written.</summary>
    public static bool FieldHasGetSetMethod(Type type) =>
        type.GetProperties(BindingFlags.Public | BindingFlags.Instance) is [{ CanRead: true, CanWrite: true }, ..];

    private static IKXJsonInterface For(Type type) =>
        HasSerializableAnnotation(type) && !HasDictionaryField(type) ? new KXJsonUtility() : new KXJsonMapper();
}
