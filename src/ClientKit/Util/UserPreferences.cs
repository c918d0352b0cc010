/*
 * Stores and reads text, flags and numbers through Preferences, either under a key as given or
 * under one that KeyOf prefixes with a user id. Writers check their arguments and hand the actual
 * write to Store; readers hand theirs to Read, which also checks the key. Both helpers catch
 * exceptions and log them, so a caller learns of a failed write only from the log.
 */
using Engine.Application;

namespace ClientKit;

/// <summary>
/// Per-user preferences. Storage errors are logged, and a failed read returns the default value.
/// Each SDK's SaveHelper wraps an instance that logs to that SDK's log.
/// </summary>
internal sealed class UserPreferences(Action<string> logWarning, Action<string> logError)
{
    private const string DefaultUserId = "DEFAULT_USER_ID";

    /// <summary>
    /// User "7" and key "volume" give "7-volume". An empty user id is replaced, so such entries
    /// share the "DEFAULT_USER_ID-" prefix.
    /// </summary>
    public string KeyOf(string? userId, string? key)
    {
        if (string.IsNullOrEmpty(userId))
        {
            logWarning("SetString,userId empty");
            userId = DefaultUserId;
        }

        return userId + "-" + key;
    }

    /// <summary>
    /// An empty value is rejected like an empty key, so the previously stored text stays in place.
    /// </summary>
    public void SetText(string? userId, string? key, string? value)
    {
        if (Validate(key, value))
            Store(() => Preferences.SetText(KeyOf(userId, key), value!));
    }

    public void SetText(string? key, string? value)
    {
        if (Validate(key, value))
            Store(() => Preferences.SetText(key!, value!));
    }

    public string? GetText(string? userId, string? key, string? defaultValue) =>
        Read(key, "GetString,key is empty", defaultValue, () => Preferences.GetText(KeyOf(userId, key), defaultValue!));

    public void SetBool(string? userId, string? key, bool value)
    {
        if (string.IsNullOrEmpty(key))
            logError("SetBool,key is empty");
        else
            Store(() => Preferences.SetInt(KeyOf(userId, key), value ? 1 : 0));
    }

    /// <summary>
    /// Flags are kept as the integers 1 and 0, and a stored number other than 1 reads as false.
    /// </summary>
    public bool GetBool(string? userId, string? key, bool defaultValue) =>
        Read(key, "GetBool,key is empty", defaultValue, () => Preferences.GetInt(KeyOf(userId, key), defaultValue ? 1 : 0) == 1);

    public int GetInt(string? key, int defaultValue) =>
        Read(key, "GetInt,key or value is empty", defaultValue, () => Preferences.GetInt(key!, defaultValue));

    private bool Validate(string? key, string? value)
    {
        if (!string.IsNullOrEmpty(key) && !string.IsNullOrEmpty(value))
            return true;
        logError("SetString,key or value is empty");
        return false;
    }

    private void Store(Action store)
    {
        try
        {
            store();
        }
        catch (Exception e)
        {
            logError(e.ToString());
        }
    }

    /// <summary>
    /// The key is checked before the delegate runs, because KeyOf would turn an empty key into a
    /// valid-looking "7-".
    /// </summary>
    private T Read<T>(string? key, string emptyKeyError, T defaultValue, Func<T> read)
    {
        if (string.IsNullOrEmpty(key))
        {
            logError(emptyKeyError);
            return defaultValue;
        }

        try
        {
            return read();
        }
        catch (Exception e)
        {
            logError(e.ToString());
            return defaultValue;
        }
    }
}
