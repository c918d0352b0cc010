using System.Reflection;

namespace KXSDK.Common;

/// <summary>
/// Picks a serializer by type: <see cref="KXJsonUtility"/> for [Serializable] types without dictionary fields, otherwise
/// <see cref="KXJsonMapper"/>.
/// </summary>
public static class KXJsonManager
{
    public static string ToJson<M>(M obj) => For(typeof(M)).ToJson(obj);

    public static M? FromJson<M>(string json) => For(typeof(M)).FromJson<M>(json);

    /// <summary>Whether the type or one of its base types has the [Serializable] attribute.</summary>
    public static bool HasSerializableAnnotation(Type type)
    {
        for (Type? level = type; level != null && level != typeof(object); level = level.BaseType)
        {
            if (level.IsDefined(typeof(SerializableAttribute), inherit: false))
                return true;
        }

        return false;
    }

    /// <summary>Whether the type has a public dictionary field.</summary>
    public static bool HasDictionaryField(Type type) =>
        Array.Exists(type.GetFields(), field => field.FieldType.IsGenericType && field.FieldType.GetGenericTypeDefinition() == typeof(Dictionary<,>));

    /// <summary>Whether the type's first public property has both a getter and a setter.</summary>
    public static bool FieldHasGetSetMethod(Type type) =>
        type.GetProperties(BindingFlags.Public | BindingFlags.Instance) is [{ CanRead: true, CanWrite: true }, ..];

    private static IKXJsonInterface For(Type type) =>
        HasSerializableAnnotation(type) && !HasDictionaryField(type) ? new KXJsonUtility() : new KXJsonMapper();
}
