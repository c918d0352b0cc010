using Engine.Scene;

namespace Engine.Assets;

/// <summary>How files become assets, by their endings. Each module enters the kinds that it knows; all other files are texts.</summary>
internal sealed class AssetKinds
{
    private readonly Dictionary<string, AssetKind> byEnding = new(StringComparer.OrdinalIgnoreCase);
    private readonly AssetKind text = new(null, static (file, _) => new TextAsset(file.Bytes));

    public AssetKinds() => StoredKinds.Enter(this);

    /// <summary>Enters a kind, such as ".sprites". What the reader throws becomes one error entry, and the asset is null.</summary>
    public void Add(string ending, Func<AssetFile, EngineObject> make) => byEnding.Add(ending, new(null, (file, _) => make(file)));

    /// <summary>The same with a first part that may run on another thread: it decodes, the second makes the object on the main thread.</summary>
    public void Add<T>(string ending, Func<AssetFile, T> decode, Func<AssetFile, T, EngineObject> make) =>
        byEnding.Add(ending, new(file => decode(file), (file, decoded) => make(file, (T)decoded!)));

    public AssetKind Of(string path) => byEnding.GetValueOrDefault(Path.GetExtension(path), text);
}

/// <summary>The two steps from a file to an asset.</summary>
/// <param name="Decode">On any thread; null when there is nothing to do.</param>
/// <param name="Make">On the main thread.</param>
internal sealed record AssetKind(Func<AssetFile, object?>? Decode, Func<AssetFile, object?, EngineObject> Make);
