namespace Engine.Application;

/// <summary>What whoever installs the program can change: addresses, keys, ids. Readable from any thread; never written by the program.</summary>
public static class Settings
{
    /// <summary>A text by its name, such as "Crash.Server"; each caller knows the value that works without one.</summary>
    public static string Text(string name, string missing = "")
    {
        ArgumentNullException.ThrowIfNull(name);
        return AppFacts.Latest.Settings.GetValueOrDefault(name) ?? missing;
    }
}
