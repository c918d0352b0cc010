namespace Engine.Application;

/// <summary>Small values that survive the program. A key holds one kind of value; asking for another gives the missing one.</summary>
public static class Preferences
{
    /// <summary>A text.</summary>
    public static string GetText(string key, string missing = "") => PreferenceStore.Latest.Get(key) is string text ? text : missing;

    /// <summary>A whole number.</summary>
    public static int GetInt(string key, int missing = 0) => PreferenceStore.Latest.Get(key) is int number ? number : missing;

    /// <summary>A number.</summary>
    public static float GetFloat(string key, float missing = 0) => PreferenceStore.Latest.Get(key) is float number ? number : missing;

    /// <summary>Keeps a text.</summary>
    public static void SetText(string key, string value) => PreferenceStore.Latest.Set(key, value ?? "");

    /// <summary>Keeps a whole number.</summary>
    public static void SetInt(string key, int value) => PreferenceStore.Latest.Set(key, value);

    /// <summary>Keeps a number.</summary>
    public static void SetFloat(string key, float value) => PreferenceStore.Latest.Set(key, value);

    /// <summary>Forgets a key.</summary>
    public static void Delete(string key) => PreferenceStore.Latest.Set(key, null);

    /// <summary>Forgets everything.</summary>
    public static void DeleteAll() => PreferenceStore.Latest.Clear();

    /// <summary>Writes the file now; at the end of the program that happens by itself.</summary>
    public static void Save() => PreferenceStore.Latest.Save();

    /// <summary>Whether a key holds a value of any kind.</summary>
    public static bool Has(string key) => PreferenceStore.Latest.Get(key) != null;
}
