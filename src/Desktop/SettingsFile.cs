using System.Text.Json;

namespace Desktop;

/// <summary>The installation's settings: the file beside the program, then the environment, then the arguments.</summary>
internal static class SettingsFile
{
    public const string Name = "client.settings.json";

    private const string EnvironmentPrefix = "QUON_";

    /// <summary>All values. A file that can't be read is reported and left out: the values of the program work without it.</summary>
    public static Dictionary<string, string> Read(string folder, IReadOnlyDictionary<string, string> arguments, Action<string> report)
    {
        var values = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        string path = Path.Combine(folder, Name);
        try
        {
            using JsonDocument file = JsonDocument.Parse(File.ReadAllBytes(path), new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
            foreach (JsonProperty value in file.RootElement.EnumerateObject())
                values[value.Name] = value.Value.ToString();
        }
        catch (Exception e) when (e is IOException or JsonException or InvalidOperationException or UnauthorizedAccessException)
        {
            report($"{path} is left out: {e.Message}");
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
