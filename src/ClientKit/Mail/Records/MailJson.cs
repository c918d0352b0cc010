using System.Text.Json;
using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

/// <summary>JSON for the mail records. The engine's default style would silently drop their maps and <see cref="ORVKMailData.sf"/>.</summary>
internal static class MailJson
{
    public static string Write(object? record) => Json.Write(record, JsonStyle.Members);

    /// <summary>Throws <see cref="JsonException"/> unless the text holds a record; an empty text or "null" does not.</summary>
    public static T Read<T>(string? text)
        where T : class =>
        Json.ReadReceived<T>(text, JsonStyle.Members) ?? throw new JsonException($"Expected {typeof(T).Name}, but the text is empty or null.");

    /// <summary>Returns null for an empty text, and for a malformed one after logging the error.</summary>
    public static T? ReadOrNull<T>(string? text, string? tag = null)
        where T : class
    {
        try
        {
            return Json.ReadReceived<T>(text, JsonStyle.Members);
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.Log($"{tag ?? typeof(T).Name} fromJson err:{e}");
            return null;
        }
    }
}
