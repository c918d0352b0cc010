using Engine.Scene;

namespace Engine.Assets;

/// <summary>Maps file extensions to asset readers. Each module registers its own; other files load as <see cref="TextAsset"/>.</summary>
internal sealed class AssetKinds
{
    private readonly Dictionary<string, AssetKind> byExtension = new(StringComparer.OrdinalIgnoreCase);
    private readonly AssetKind text = new(null, static (file, _) => new TextAsset(file.Bytes));

    public AssetKinds() => StoredKinds.Enter(this);

    /// <summary>Registers a reader for an extension such as ".sprites". If the reader throws, the error is logged and the asset is null.</summary>
    public void Add(string extension, Func<AssetFile, EngineObject> make) => byExtension.Add(extension, new(null, (file, _) => make(file)));

    /// <summary>Registers a two-step reader: <paramref name="decode"/> may run on a worker thread, <paramref name="make"/> runs on the main thread.</summary>
    public void Add<T>(string extension, Func<AssetFile, T> decode, Func<AssetFile, T, EngineObject> make) =>
        byExtension.Add(extension, new(file => decode(file), (file, decoded) => make(file, (T)decoded!)));

    public AssetKind Of(string path) => byExtension.GetValueOrDefault(Path.GetExtension(path), text);
}

/// <summary>The two steps that turn a file into an asset.</summary>
/// <param name="Decode">Parses the bytes on any thread; null if there is no such step.</param>
/// <param name="Make">Creates the asset on the main thread.</param>
internal sealed record AssetKind(Func<AssetFile, object?>? Decode, Func<AssetFile, object?, EngineObject> Make);
