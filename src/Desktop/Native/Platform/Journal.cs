using System.Text.Json.Nodes;
using Engine.Application;

namespace Desktop.Native;

/// <summary>Writes the events and errors that a phone's SDK would upload to JSON Lines files in the "sdk" folder, with secrets masked.</summary>
internal static class Journal
{
    private const long MaxFileBytes = 10 << 20;

    private static readonly Lock gate = new();

    /// <summary>Appends a record. Thread-safe. On an I/O error, it logs a warning and drops the record.</summary>
    public static void Add(string name, JsonObject record)
    {
        record["time"] = Time.UtcNow;
        string line = Secrets.Mask(record.ToJsonString(Json.Options(JsonStyle.Members))) + "\n";
        string path = $"{Folders.Persistent}/sdk/{name}.jsonl";
        try
        {
            lock (gate)
            {
                if (new FileInfo(path) is { Exists: true, Length: > MaxFileBytes })
                    File.Move(path, path + ".old", overwrite: true);
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                File.AppendAllText(path, line);
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Failed to write to the SDK journal: {e.Message}");
        }
    }
}
