using System.Reflection;

namespace Plugins.ORVKChatSDKV2;

/// <summary>Reads the texts behind enumerations.</summary>
public static class StringEnum
{
    /// <summary>"en" for a member without a text.</summary>
    public static string GetValue(Enum value) => value.GetType().GetField(value.ToString())?.GetCustomAttribute<ValueAttribute>()?.Value ?? "en";
}
