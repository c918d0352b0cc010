using Engine.Application;

namespace ClientKit;

/// <summary>
/// Per-user preferences. Storage errors are logged, and a failed read returns the default value.
/// Each SDK's SaveHelper wraps an instance that logs to that SDK's log.
/// </summary>
internal sealed class UserPreferences(Action<string> logWarning, Action<string> logError)
{
    private const string NobodysId = "DEFAULT_USER_ID";

    public string KeyOf(string? userId, string? key)
    {
        if (string.IsNullOrEmpty(userId))
        {
            logWarning("SetString,userId empty");
            userId = NobodysId;
        }

        return userId + "-" + key;
    }

    public void SetText(string? userId, string? key, string? value)
    {
        if (Given(key, value))
            Store(() => Preferences.SetText(KeyOf(userId, key), value!));
    }

    public void SetText(string? key, string? value)
    {
        if (Given(key, value))
            Store(() => Preferences.SetText(key!, value!));
    }

    public string? GetText(string? userId, string? key, string? missing) =>
        Read(key, "GetString,key is empty", missing, () => Preferences.GetText(KeyOf(userId, key), missing!));

    public void SetBool(string? userId, string? key, bool value)
    {
        if (string.IsNullOrEmpty(key))
            logError("SetBool,key is empty");
        else
            Store(() => Preferences.SetInt(KeyOf(userId, key), value ? 1 : 0));
    }

    public bool GetBool(string? userId, string? key, bool missing) =>
        Read(key, "GetBool,key is empty", missing, () => Preferences.GetInt(KeyOf(userId, key), missing ? 1 : 0) == 1);

    public int GetInt(string? key, int missing) =>
        Read(key, "GetInt,key or value is empty", missing, () => Preferences.GetInt(key!, missing));

    private bool Given(string? key, string? value)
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

    private T Read<T>(string? key, string emptyKey, T missing, Func<T> read)
    {
        if (string.IsNullOrEmpty(key))
        {
            logError(emptyKey);
            return missing;
        }

        try
        {
            return read();
        }
        catch (Exception e)
        {
            logError(e.ToString());
            return missing;
        }
    }
}
