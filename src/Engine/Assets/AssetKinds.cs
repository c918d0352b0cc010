using System.Text.Json;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Maps file extensions to asset readers. Each module registers its own; other files load as <see cref="TextAsset"/>.</summary>
internal sealed class AssetKinds
{
    private readonly Dictionary<string, AssetKind> byExtension = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>The reader for files of any other format.</summary>
    public static AssetKind Text { get; } = new(null, static (file, _) => new TextAsset(file.Bytes));

    /// <summary>Registers a two-step reader: <paramref name="decode"/> may run on a worker thread, <paramref name="make"/> runs on the main thread.</summary>
    public void Add<T>(string extension, Func<AssetFile, T> decode, Func<AssetFile, T, EngineObject> make) =>
        byExtension.Add(extension, new(file => decode(file), (file, decoded) => make(file, (T)decoded!)));

    /// <summary>Registers a reader for a JSON format. The assets that it refers to as "@path" are decoded in the background too.</summary>
    public void AddDocument(string extension, Func<AssetFile, JsonElement, EngineObject> make) => AddDocument(extension, StoredDocument.ExpectReferences, make);

    /// <summary>Registers a reader for a JSON format with a decoding step of its own. If a step throws, the error is logged and the asset is null.</summary>
    public void AddDocument<T>(string extension, Func<AssetFile, JsonElement, T> decode, Func<AssetFile, T, EngineObject> make)
    {
        Add(extension, file => decode(file, StoredDocument.Parse(file.Bytes)), make);
        byExtension[extension] = byExtension[extension] with { IsDocument = true };
    }

    public AssetKind Of(string path) => byExtension.GetValueOrDefault(Path.GetExtension(path), Text);
}

/// <summary>The two steps that turn a file into an asset.</summary>
/// <param name="Decode">Parses the bytes on any thread; null if there is no such step.</param>
/// <param name="Make">Creates the asset on the main thread.</param>
internal sealed record AssetKind(Func<AssetFile, object?>? Decode, Func<AssetFile, object?, EngineObject> Make)
{
    /// <summary>True for JSON formats, whose strings can refer to other assets.</summary>
    public bool IsDocument { get; init; }
}
