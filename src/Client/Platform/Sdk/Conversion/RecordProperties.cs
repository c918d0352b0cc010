/*
 * Reads a type's properties by reflection and caches the array per type, so later lookups of that
 * type skip the reflection. Find searches the same array by exact, case-sensitive name. Callers
 * receive the cached array itself, so they must not modify it.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace KXSDK.Common;

/// <summary>Caches the public properties of record types.</summary>
internal static class RecordProperties
{
    private static readonly ConcurrentDictionary<Type, PropertyInfo[]> known = new();

    /// <summary>Returns a type's public instance properties in declaration order, its own before the inherited ones.</summary>
    public static PropertyInfo[] Of(Type type) => known.GetOrAdd(type, static type =>
    {
        var found = new List<PropertyInfo>();
        for (Type? level = type; level != null; level = level.BaseType)
        {
            // The walk starts at the most derived type, so the nearest declaration of a name wins:
            // for KXResult<T>, its own IsSuccess is kept and the one from KXResult dropped.
            // Indexers are left out because reading them needs arguments.
            found.AddRange(level.GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
                .Where(property => property.GetIndexParameters().Length == 0 && !found.Exists(nearer => nearer.Name == property.Name))
                .OrderBy(property => property.MetadataToken));
        }

        return [.. found];
    });

    public static PropertyInfo? Find(Type type, string name) => Array.Find(Of(type), property => property.Name == name);

    /// <summary>
    /// GetMethod also returns non-public accessors, so finding one isn't enough.
    /// </summary>
    public static bool HasPublicGetter(PropertyInfo property) => property.GetMethod is { IsPublic: true };

    public static bool HasPublicSetter(PropertyInfo property) => property.SetMethod is { IsPublic: true };
}
