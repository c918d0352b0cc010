using System.Reflection;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>The names by which the JSON library is found next to this assembly, and its two resolved methods.</summary>
public sealed class ORVKJsonConvertDLL
{
    public const string name = "Quon.JsonLibrary.dll";
    public const string jsonSerializerSettingsClassName = "JsonLibrary.JsonSettings";
    public const string convertClassName = "JsonLibrary.JsonConverter";
    public const string serializeObjectMethodName = "Serialize";
    public const string deserializerMethodName = "Deserialize";

    public MethodInfo? SerializeObject;
    public MethodInfo? DeserializeObject;
}
