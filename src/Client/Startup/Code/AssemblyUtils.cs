using System.Reflection;
using Engine.Application;
using Engine.Scene;

/// <summary>Finds types in the assemblies that were loaded at the first lookup, and caches every result.</summary>
public static class AssemblyUtils
{
    private static readonly Dictionary<Assembly, Type[]> assemblyCache = [];
    private static readonly Dictionary<Type, List<Type>> subTypeCache = [];
    private static readonly Dictionary<string, List<Type>> componentCache = [];
    private static readonly string engine = typeof(Component).Assembly.GetName().Name!, client = typeof(AssemblyUtils).Assembly.GetName().Name!;
    private static Assembly[]? assemblies;

    static AssemblyUtils() => App.Ended += static () =>
    {
        assemblyCache.Clear();
        subTypeCache.Clear();
        componentCache.Clear();
        assemblies = null;
    };

    public static List<Type> GetSubClasses(Type type)
    {
        if (subTypeCache.TryGetValue(type, out List<Type>? known))
            return known;
        subTypeCache[type] = known = [];
        InitAssemblies();
        foreach (Assembly assembly in assemblies)
            known.AddRange(assemblyCache.GetValueOrDefault(assembly, []).Where(candidate => candidate.IsSubclassOf(type)));
        return known;
    }

    /// <summary>The component types whose full name ends with <paramref name="key"/>.</summary>
    public static List<Type> GetComponentByName(string key)
    {
        if (!componentCache.TryGetValue(key, out List<Type>? known))
            componentCache[key] = known = GetSubClasses(typeof(Component)).FindAll(type => type.FullName!.EndsWith(key, StringComparison.Ordinal));
        return known;
    }

    [MemberNotNull(nameof(assemblies))]
    private static void InitAssemblies()
    {
        if (assemblies != null)
            return;
        assemblies = [.. AppDomain.CurrentDomain.GetAssemblies().OrderBy(Rank)];
        foreach (Assembly assembly in assemblies)
        {
            try
            {
                assemblyCache[assembly] = assembly.GetTypes();
            }
            catch (Exception)
            {
                // A dependency of the assembly is missing, so none of its components can be in use.
            }
        }
    }

    /// <summary>The search order: the engine, then the client, then the game and all other assemblies.</summary>
    private static int Rank(Assembly assembly) =>
        assembly.FullName!.StartsWith(engine, StringComparison.Ordinal) ? 0 : assembly.FullName.StartsWith(client, StringComparison.Ordinal) ? 1 : 2;
}
