using Engine.Application;

namespace Plugins.ORVKChatSDKV2;

/// <summary>JSON conversion for the chat SDK's records. Errors are logged and return null.</summary>
public static class JsonHelper
{
    /// <summary>Parses a top-level JSON array. Returns null for empty or invalid input.</summary>
    public static List<T>? getJsonArray<T>(string? json) =>
        string.IsNullOrEmpty(json) ? null : fromJson<Wrapper<T>>($$"""{"array":{{json}}}""")?.array;

    internal static T? fromJson<T>(string? json) where T : class
    {
        try
        {
            return string.IsNullOrEmpty(json) ? null : Json.ReadReceived<T>(json);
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

    /// <summary>Wraps an array in an object, because the deserializer doesn't accept a top-level array.</summary>
    [Serializable]
    public class Wrapper<T>
    {
        public List<T>? array;
    }
}
