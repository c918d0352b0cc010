using System.Reflection;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>Serializes and deserializes objects through a JSON library that is loaded on first use. The library's exceptions propagate.</summary>
public static class ORVKJSONHelper
{
    private static readonly Lock jsonLock = new();
    private static object? objSerializerSettings;
    private static volatile ORVKJsonConvertDLL? jsonConvert;

    public static string SerializeObject(object? value)
    {
        GetObject();
        return Call(jsonConvert!.SerializeObject!, value) as string ?? "";
    }

    public static T? DeserializeObject<T>(string? value)
    {
        GetObject();
        return (T?)Call(jsonConvert!.DeserializeObject!.MakeGenericMethod(typeof(T)), value, objSerializerSettings);
    }

    /// <summary>Loads the JSON library unless it is already loaded. Throws if the file, or a required type or method, is missing.</summary>
    public static void GetObject()
    {
        if (jsonConvert != null)
            return;
        lock (jsonLock)
            jsonConvert ??= Find();
    }

    private static ORVKJsonConvertDLL Find()
    {
        string folder = Path.GetDirectoryName(typeof(ORVKJSONHelper).Assembly.Location)!;
        Assembly library = Assembly.LoadFrom(Path.Combine(folder, ORVKJsonConvertDLL.name));

        Type settings = library.GetType(ORVKJsonConvertDLL.jsonSerializerSettingsClassName)
            ?? throw new InvalidOperationException("jsonSerializerSettingsType not found");
        objSerializerSettings = Activator.CreateInstance(settings)
            ?? throw new InvalidOperationException("objSerializerSettings not found");
        Type converter = library.GetType(ORVKJsonConvertDLL.convertClassName)
            ?? throw new InvalidOperationException("convertType not found");
        return new ORVKJsonConvertDLL
        {
            SerializeObject = converter.GetMethod(ORVKJsonConvertDLL.serializeObjectMethodName, [typeof(string)])
                ?? throw new InvalidOperationException("SerializeObject not found"),
            DeserializeObject = Array.Find(converter.GetMethods(), method => method.IsGenericMethodDefinition
                    && method.Name == ORVKJsonConvertDLL.deserializerMethodName
                    && method.GetParameters().Select(parameter => parameter.ParameterType.Name).SequenceEqual([nameof(String), settings.Name]))
                ?? throw new InvalidOperationException("DeserializeObject not found"),
        };
    }

    private static object? Call(MethodInfo method, params object?[] arguments) =>
        method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null);
}
