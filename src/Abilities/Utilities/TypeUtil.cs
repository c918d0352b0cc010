using System.Reflection;

namespace GAS.General;

/// <summary>Finds types in all loaded assemblies.</summary>
public static class TypeUtil
{
    private static readonly Dictionary<Type, Type[]> registered = [];

    static TypeUtil() => App.Ended += ClearRegisteredTypes;

    /// <summary>Registers the subclasses of a type, so that <see cref="GetAllSonTypesOf"/> needn't scan the assemblies.</summary>
    public static void RegisterSonTypes(Type parentType, Type[] sonTypes) => registered[parentType] = sonTypes;

    public static void ClearRegisteredTypes() => registered.Clear();

    public static void ClearRegisteredTypes(Type parentType) => registered.Remove(parentType);

    /// <summary>Returns the registered subclasses or, if none were registered, all non-abstract subclasses in the loaded assemblies.</summary>
    public static Type[] GetAllSonTypesOf(Type parentType)
    {
        if (registered.TryGetValue(parentType, out Type[]? known))
            return known;
        var subclasses = new List<Type>();
        foreach (Assembly assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            try
            {
                subclasses.AddRange(assembly.GetTypes().Where(type => type.IsSubclassOf(parentType) && !type.IsAbstract));
            }
            catch (ReflectionTypeLoadException e)
            {
                LogSkipped(assembly, e.LoaderExceptions.FirstOrDefault() ?? e);
            }
        }

        return [.. subclasses];
    }

    /// <summary>Returns the type with this full name, or null.</summary>
    public static Type? FindTypeInAllAssemblies(string typeName)
    {
        foreach (Assembly assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            try
            {
                if (assembly.GetType(typeName) is { } type)
                    return type;
            }
            catch (Exception e) when (e is TypeLoadException or ReflectionTypeLoadException or IOException or BadImageFormatException)
            {
                LogSkipped(assembly, e);
            }
        }

        return null;
    }

    /// <summary>Returns the names of a type and of all its base types, most derived first.</summary>
    public static string[] GetInheritanceChain(Type type, bool fullName)
    {
        var names = new List<string>();
        for (Type? t = type; t != null; t = t.BaseType)
            names.Add(fullName ? t.FullName ?? t.Name : t.Name);
        return [.. names];
    }

    private static void LogSkipped(Assembly assembly, Exception cause) =>
        Log.Warning($"Skipping assembly {assembly.GetName().Name}, because some of its types failed to load: {cause.Message}");
}
