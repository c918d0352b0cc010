using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Assets;

namespace Engine.Application;

/// <summary>The store behind <see cref="Preferences"/>: a JSON file with one object per value type, loaded on first use.</summary>
internal sealed class PreferenceStore
{
    // Fallback until the first host starts: it is empty and ignores writes.
    private static readonly PreferenceStore empty = new("") { closed = true };
    private static readonly JsonSerializerOptions style = new()
    {
        WriteIndented = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        // JSON has no number for NaN or infinity.
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
    };

    private readonly Lock gate = new();
    private readonly string path;

    // What hasn't been saved yet; null for a deleted value.
    private readonly Dictionary<string, object?> changes = new(StringComparer.Ordinal);
    private Dictionary<string, object>? values;
    private bool closed, isUnreadable;

    public PreferenceStore(string path) => this.path = path;

    public static PreferenceStore Latest => Module<PreferenceStore>.Last ?? empty;

    public object? Get(string key)
    {
        ArgumentNullException.ThrowIfNull(key);
        lock (gate)
            return Values.GetValueOrDefault(key);
    }

    public void Set(string key, object? value)
    {
        ArgumentNullException.ThrowIfNull(key);
        lock (gate)
        {
            // Games save all their settings at once. Those that are as before must not undo what another window has saved.
            if (closed || Equals(value, Values.GetValueOrDefault(key)))
                return;
            if (value != null)
                Values[key] = value;
            else
                Values.Remove(key);
            changes[key] = value;
        }
    }

    public void Clear()
    {
        lock (gate)
        {
            if (closed)
                return;
            foreach (string key in Values.Keys)
                changes[key] = null;
            Values.Clear();
        }
    }

    /// <summary>
    /// Adds the changes to what the file holds now, because another window of the game may have saved, too. Replaces the file atomically, so that a crash
    /// leaves either the old or the new version.
    /// </summary>
    public void Save()
    {
        lock (gate)
        {
            if (closed || changes.Count == 0 || isUnreadable)
                return;
            Dictionary<string, object> saved = Read();
            foreach (var (key, value) in changes)
            {
                if (value != null)
                    saved[key] = value;
                else
                    saved.Remove(key);
            }

            var file = new Stored(Kind<string>(saved), Kind<int>(saved), Kind<float>(saved));
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            string tempPath = path + ".new";
            using (var stream = new FileStream(tempPath, FileMode.Create, FileAccess.Write))
            {
                JsonSerializer.Serialize(stream, file, style);
                stream.Flush(flushToDisk: true);
            }

            HeldFiles.Replace(tempPath, path);
            changes.Clear();
        }
    }

    /// <summary>Saves, then ignores all further writes.</summary>
    public void Close()
    {
        try
        {
            Save();
        }
        finally
        {
            lock (gate)
                closed = true;
        }
    }

    private Dictionary<string, object> Values => values ??= ReadIfPossible();

    private static Dictionary<string, T> Kind<T>(Dictionary<string, object> values) =>
        values.Where(pair => pair.Value is T).OrderBy(pair => pair.Key, StringComparer.Ordinal).ToDictionary(pair => pair.Key, pair => (T)pair.Value);

    private Dictionary<string, object> ReadIfPossible()
    {
        try
        {
            return Read();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Saving would overwrite values that are only inaccessible now.
            isUnreadable = true;
            // Assign before logging: a log listener may access the preferences again.
            values = new(StringComparer.Ordinal);
            Log.Error($"The preferences can't be read. This run starts without them and doesn't save any. {e.Message}");
            return values;
        }
    }

    private Dictionary<string, object> Read()
    {
        var read = new Dictionary<string, object>(StringComparer.Ordinal);
        if (!File.Exists(path))
            return read;
        try
        {
            Stored file = JsonSerializer.Deserialize<Stored>(TextAsset.StripBom(File.ReadAllBytes(path)), style)
                ?? throw new JsonException("The file doesn't contain a JSON object.");
            foreach (var (key, value) in file.Texts?.Where(pair => pair.Value != null) ?? [])
                read[key] = value;
            foreach (var (key, value) in file.Ints ?? [])
                read[key] = value;
            foreach (var (key, value) in file.Floats ?? [])
                read[key] = value;
            return read;
        }
        catch (JsonException e)
        {
            string backupPath = path + ".damaged-" + DateTime.UtcNow.ToString("yyyyMMdd-HHmmss-fff", System.Globalization.CultureInfo.InvariantCulture);
            File.Move(path, backupPath, overwrite: true);
            Log.Error($"The preferences are damaged and have been reset; the old file is kept as {backupPath}. {e.Message}");
            return read;
        }
    }

    private sealed record Stored(Dictionary<string, string>? Texts, Dictionary<string, int>? Ints, Dictionary<string, float>? Floats);
}
