namespace Engine.Application;

/// <summary>Read-only deployment settings such as URLs, keys and ids. Safe to read from any thread.</summary>
public static class Settings
{
    /// <summary>Returns a setting such as "Crash.Server", or <paramref name="missing"/> if it is not configured.</summary>
    public static string Text(string name, string missing = "")
    {
        ArgumentNullException.ThrowIfNull(name);
        return AppState.Latest.Settings.GetValueOrDefault(name) ?? missing;
    }
}
