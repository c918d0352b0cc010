using Engine.Application;

namespace Plugins.ORVKChatSDKV2;

/// <summary>The records of the chat SDK as JSON and back. What can't be read or written is null.</summary>
public static class JsonHelper
{
    /// <summary>The elements of a text that is a JSON array.</summary>
    public static List<T>? getJsonArray<T>(string? json) =>
        string.IsNullOrEmpty(json) ? null : fromJson<Wrapper<T>>($$"""{"array":{{json}}}""")?.array;

    internal static T? fromJson<T>(string? json) where T : class
    {
        try
        {
            return string.IsNullOrEmpty(json) ? null : Json.Read<T>(json);
        }
        catch (Exception e)
        {
            ORVKSDKLog.LogError($"fromJson err:{e}");
            return null;
        }
    }

    internal static string? toJson(object? value)
    {
        try
        {
            return value == null ? null : Json.Write(value);
        }
        catch (Exception e)
        {
            ORVKSDKLog.LogError($"toJson err:{e}");
            return null;
        }
    }

    /// <summary>An array as the member of an object: the reader takes no bare one.</summary>
    [Serializable]
    public class Wrapper<T>
    {
        public List<T>? array;
    }
}
