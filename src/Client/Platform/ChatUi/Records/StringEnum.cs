using System.Reflection;

namespace Plugins.ORVKChatSDKV2;

/// <summary>Reads the <see cref="ValueAttribute"/> of enum members.</summary>
public static class StringEnum
{
    /// <summary>Returns the member's string value, or "en" if it has none.</summary>
    public static string GetValue(Enum value) => value.GetType().GetField(value.ToString())?.GetCustomAttribute<ValueAttribute>()?.Value ?? "en";
}
