using System.Text.Json;

namespace Desktop;

/// <summary>Loads the settings. Environment variables override the settings file, and command-line arguments override both.</summary>
internal static class SettingsFile
{
    public const string Name = "client.settings.json";

    private const string EnvironmentPrefix = "QUON_";

    /// <summary>Returns the merged settings. An unreadable file is reported and skipped, since the built-in defaults work without it.</summary>
    public static Dictionary<string, string> Read(string folder, IReadOnlyDictionary<string, string> arguments, Action<string> report)
    {
        var values = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        string path = Path.Combine(folder, Name);
        try
        {
            using JsonDocument file = JsonDocument.Parse(File.ReadAllText(path), new JsonDocumentOptions
            {
                CommentHandling = JsonCommentHandling.Skip,
                AllowTrailingCommas = true,
            });
            foreach (JsonProperty value in file.RootElement.EnumerateObject())
                values[value.Name] = value.Value.ToString();
        }
        catch (Exception e) when (e is IOException or JsonException or InvalidOperationException or UnauthorizedAccessException)
        {
            report($"Ignoring {path}: {e.Message}");
        }

        foreach (System.Collections.DictionaryEntry variable in Environment.GetEnvironmentVariables())
        {
            if (variable.Key is string name && name.StartsWith(EnvironmentPrefix, StringComparison.OrdinalIgnoreCase))
                values[name[EnvironmentPrefix.Length..].Replace('_', '.')] = variable.Value as string ?? "";
        }

        foreach (var (name, value) in arguments)
            values[name] = value;
        return values;
    }
}
