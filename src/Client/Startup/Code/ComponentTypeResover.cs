using Engine.Application;
using Engine.Scene;

/// <summary>Finds a component by a suffix of its type's full name. Logs an error and returns null if there is none.</summary>
public static class ComponentTypeResover
{
    public static Component? GetComponentTypesByName(SceneObject go, string typeName) =>
        Find(go, typeName, static (go, type) => go.Get(type), "GetComponentTypesByName");

    public static Component? GetComponentTypesByName(Component go, string typeName) => GetComponentTypesByName(go.SceneObject, typeName);

    /// <summary>Searches the component's own object and its descendants.</summary>
    public static Component? GetComponentTypesInChildrenByName(Component go, string typeName) =>
        Find(go.SceneObject, typeName, static (go, type) => go.GetBelow(type), "GetComponentTypesInChildrenByName");

    private static Component? Find(SceneObject go, string typeName, Func<SceneObject, Type, Component?> get, string operation)
    {
        foreach (Type type in AssemblyUtils.GetComponentByName(typeName))
        {
            if (get(go, type) is { } component)
                return component;
        }

        Log.Error($"{operation}，component isNull {go.Name},typeName:{typeName}");
        return null;
    }
}
