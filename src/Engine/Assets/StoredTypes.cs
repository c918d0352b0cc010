using System.Collections.Concurrent;
using System.Reflection;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Finds the classes that content files name.</summary>
internal static class StoredTypes
{
    private static readonly ConcurrentDictionary<(string, Type), Type> known = new();

    private static readonly Dictionary<string, Type> engine = typeof(EngineObject).Assembly.GetExportedTypes()
        .Where(type => typeof(EngineObject).IsAssignableFrom(type) && !type.IsGenericType)
        .ToDictionary(type => type.Name);

    /// <summary>By full name in all loaded assemblies, the engine's also by short name. Null when there is none of that kind.</summary>
    public static Type? Find(string name, Type kind)
    {
        if (known.TryGetValue((name, kind), out Type? type))
            return type;
        foreach (Assembly assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (assembly.GetType(name) is { } found && kind.IsAssignableFrom(found))
                return known[(name, kind)] = found;
        }

        // What is missing now may come with code that is loaded later.
        return engine.TryGetValue(name, out type) && kind.IsAssignableFrom(type) ? known[(name, kind)] = type : null;
    }

    public static string NameOf(Type type) => engine.GetValueOrDefault(type.Name) == type ? type.Name : type.FullName!;
}
