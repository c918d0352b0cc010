using System.Collections.Concurrent;
using System.Reflection;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Resolves the class names used in content files.</summary>
internal static class StoredTypes
{
    private static readonly ConcurrentDictionary<(string, Type), Type> known = new();

    private static readonly Dictionary<string, Type> engine = typeof(EngineObject).Assembly.GetExportedTypes()
        .Where(type => typeof(EngineObject).IsAssignableFrom(type) && !type.IsGenericType)
        .ToDictionary(type => type.Name);

    /// <summary>Finds a subclass of <paramref name="kind"/> by its full name, or by its short name if it is an engine class; null if there is none.</summary>
    public static Type? Find(string name, Type kind)
    {
        if (known.TryGetValue((name, kind), out Type? type))
            return type;
        foreach (Assembly assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (assembly.GetType(name) is { } found && kind.IsAssignableFrom(found))
                return known[(name, kind)] = found;
        }

        // Misses are not cached: the class may be in an assembly that is loaded later.
        return engine.TryGetValue(name, out type) && kind.IsAssignableFrom(type) ? known[(name, kind)] = type : null;
    }
}
