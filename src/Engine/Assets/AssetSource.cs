using System.Collections.Concurrent;

namespace Engine.Assets;

/// <summary>A bundle or resource folder. Caches one asset per path, shared by all callers until it is destroyed.</summary>
internal abstract class AssetSource(AssetStore store)
{
    private readonly ConcurrentDictionary<string, LoadedAsset> loaded = new();
    private readonly ConcurrentDictionary<string, Lazy<AssetFile>> ahead = new();

    public AssetStore Store => store;

    /// <summary>The source's name in log messages.</summary>
    public abstract string Label { get; }

    public abstract PathIndex Index { get; }

    /// <summary>Reads a file. Worker threads must pass true for <paramref name="ahead"/>, since they run concurrently with the main thread.</summary>
    public abstract byte[] Read(string path, bool ahead);

    /// <summary>True once the source has been closed and can no longer be read.</summary>
    public virtual bool IsClosed => false;

    public virtual void Close() { }

    public bool IsLoaded(string path) => loaded.TryGetValue(path, out LoadedAsset? existing) && !existing.IsGone;

    /// <summary>Returns the cached asset for a path, loading it synchronously if necessary. Its Asset is null if the file is broken.</summary>
    public LoadedAsset Get(string path)
    {
        if (loaded.TryGetValue(path, out LoadedAsset? existing) && !existing.IsGone)
            return existing;
        return Keep(ahead.TryRemove(path, out Lazy<AssetFile>? decoded) ? decoded.Value : new AssetFile(this, path, ahead: false));
    }

    /// <summary>Creates and caches the asset for a file, unless the path is already cached.</summary>
    public LoadedAsset Keep(AssetFile file)
    {
        ahead.TryRemove(file.Path, out _);
        if (loaded.TryGetValue(file.Path, out LoadedAsset? existing) && !existing.IsGone)
            return existing;
        // Cache the entry before creating the asset, because files may reference each other in a cycle.
        loaded[file.Path] = file.Result;
        file.Make();
        return file.Result;
    }

    /// <summary>Reads and decodes a file on any thread. Concurrent loads of the same path share the result.</summary>
    public AssetFile DecodeAhead(string path) => ahead.GetOrAdd(path, static (path, source) => new(() =>
    {
        var file = new AssetFile(source, path, ahead: true);
        file.Decode();
        return file;
    }), this).Value;

    /// <summary>Drops a file's decoded data when its load has finished or been cancelled.</summary>
    public void Forget(string path) => ahead.TryRemove(path, out _);

    /// <summary>Destroys all assets loaded from this source.</summary>
    public void DestroyAssets()
    {
        foreach (LoadedAsset existing in loaded.Values)
            existing.Destroy();
        loaded.Clear();
    }
}
