using ClientKit;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The websocket SDK's preferences, stored separately per user.</summary>
public static class SaveHelper
{
    private const string TAG = nameof(SaveHelper);

    private static readonly UserPreferences preferences = new(
        static warning => ORVKWebsocketSDKLog.Warn(TAG, warning), static error => ORVKWebsocketSDKLog.Error(TAG, error));

    public static string getKeyWithUserId(string? userId, string? key) => preferences.KeyOf(userId, key);

    public static void SetString(string? userId, string? key, string? value) => preferences.SetText(userId, key, value);

    public static string? GetString(string? userId, string? key, string? defaultValue) => preferences.GetText(userId, key, defaultValue);

    public static void SetBool(string? userId, string? key, bool b) => preferences.SetBool(userId, key, b);

    public static bool GetBool(string? userId, string? key, bool defaultValue) => preferences.GetBool(userId, key, defaultValue);
}
