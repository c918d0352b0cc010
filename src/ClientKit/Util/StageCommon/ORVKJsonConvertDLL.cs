using System.Reflection;

namespace Plugins.ORVKStageCommonSDK;

/// <summary>The JSON library beside this assembly, and the two methods wanted of it.</summary>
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
