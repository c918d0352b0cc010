using ClientKit;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>The common-data SDK's preferences. Overloads that take a user id store a separate value per user.</summary>
public static class SaveHelper
{
    private const string TAG = nameof(SaveHelper);

    private static readonly UserPreferences preferences = new(
        static warning => CommonDataSDKLog.Warn(TAG, warning), static error => CommonDataSDKLog.Error(TAG, error));

    public static string getKeyWithUserId(string? userId, string? key) => preferences.KeyOf(userId, key);

    public static void SetString(string? userId, string? key, string? value) => preferences.SetText(userId, key, value);

    public static void SetString(string? key, string? value) => preferences.SetText(key, value);

    public static string? GetString(string? userId, string? key, string? defaultValue) => preferences.GetText(userId, key, defaultValue);

    public static void SetBool(string? userId, string? key, bool b) => preferences.SetBool(userId, key, b);

    public static bool GetBool(string? userId, string? key, bool defaultValue) => preferences.GetBool(userId, key, defaultValue);

    public static int GetInt(string? key, int defaultValue) => preferences.GetInt(key, defaultValue);
}
