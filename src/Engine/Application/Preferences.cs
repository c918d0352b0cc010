namespace Engine.Application;

/// <summary>A persistent key-value store for small values, usable from any thread. Each key holds a value of one type.</summary>
public static class Preferences
{
    /// <summary>Returns the stored string, or <paramref name="missing"/> if the key is absent or holds another type.</summary>
    public static string GetText(string key, string missing = "") => PreferenceStore.Latest.Get(key) is string text ? text : missing;

    /// <summary>Returns the stored integer, or <paramref name="missing"/> if the key is absent or holds another type.</summary>
    public static int GetInt(string key, int missing = 0) => PreferenceStore.Latest.Get(key) is int number ? number : missing;

    /// <summary>Returns the stored float, or <paramref name="missing"/> if the key is absent or holds another type.</summary>
    public static float GetFloat(string key, float missing = 0) => PreferenceStore.Latest.Get(key) is float number ? number : missing;

    /// <summary>Stores a string, replacing any value under the key. Null is stored as an empty string.</summary>
    public static void SetText(string key, string value) => PreferenceStore.Latest.Set(key, value ?? "");

    /// <summary>Stores an integer, replacing any value under the key.</summary>
    public static void SetInt(string key, int value) => PreferenceStore.Latest.Set(key, value);

    /// <summary>Stores a float, replacing any value under the key.</summary>
    public static void SetFloat(string key, float value) => PreferenceStore.Latest.Set(key, value);

    /// <summary>Removes a key if it exists.</summary>
    public static void Delete(string key) => PreferenceStore.Latest.Set(key, null);

    /// <summary>Removes all keys.</summary>
    public static void DeleteAll() => PreferenceStore.Latest.Clear();

    /// <summary>Writes pending changes to disk now; this also happens at shutdown. I/O errors are thrown to the caller.</summary>
    public static void Save() => PreferenceStore.Latest.Save();

    /// <summary>Whether the key holds a value of any type.</summary>
    public static bool Has(string key) => PreferenceStore.Latest.Get(key) != null;
}
