using System.Collections.Concurrent;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>A place that files come from. A path in it is one asset, whoever asks, until that is destroyed.</summary>
internal abstract class AssetSource(AssetStore store)
{
    private readonly ConcurrentDictionary<string, LoadedAsset> loaded = new();
    private readonly ConcurrentDictionary<string, Lazy<AssetFile>> ahead = new();

    public AssetStore Store => store;

    /// <summary>What messages call it.</summary>
    public abstract string Label { get; }

    public abstract PathIndex Index { get; }

    /// <summary>The bytes of a file. Ahead: on any thread, beside the main one.</summary>
    public abstract byte[] Read(string path, bool ahead);

    /// <summary>Nothing comes from it any more.</summary>
    public virtual bool IsClosed => false;

    public virtual void Close() { }

    public bool IsLoaded(string path) => loaded.TryGetValue(path, out LoadedAsset? there) && !there.IsGone;

    /// <summary>The asset of a path, read now unless it is there. Its value is null when the file is broken.</summary>
    public LoadedAsset Get(string path)
    {
        if (loaded.TryGetValue(path, out LoadedAsset? there) && !there.IsGone)
            return there;
        return Keep(ahead.TryRemove(path, out Lazy<AssetFile>? decoded) ? decoded.Value : new AssetFile(this, path, ahead: false));
    }

    /// <summary>Makes the asset of a file, unless it is there.</summary>
    public LoadedAsset Keep(AssetFile file)
    {
        ahead.TryRemove(file.Path, out _);
        if (loaded.TryGetValue(file.Path, out LoadedAsset? there) && !there.IsGone)
            return there;
        // Known before it is made: files may refer to each other in a ring.
        loaded[file.Path] = file.Result;
        file.Make();
        return file.Result;
    }

    /// <summary>Reads and decodes a file; loads that need the same one share it. On any thread.</summary>
    public AssetFile DecodeAhead(string path) => ahead.GetOrAdd(path, static (path, source) => new(() =>
    {
        var file = new AssetFile(source, path, ahead: true);
        file.Decode();
        return file;
    }), this).Value;

    /// <summary>A load is over or given up: what it decoded and nobody made goes.</summary>
    public void Forget(string path) => ahead.TryRemove(path, out _);

    /// <summary>How references name an asset; null when it is from elsewhere.</summary>
    public virtual string? NameOf(EngineObject asset)
    {
        foreach (var (path, there) in loaded)
        {
            if (ReferenceEquals(there.Asset, asset))
                return path;
            if (there.NameOfPart(asset) is { } part)
                return path + "#" + part;
        }

        return null;
    }

    /// <summary>Destroys all that was loaded.</summary>
    public void DestroyAssets()
    {
        foreach (LoadedAsset there in loaded.Values)
            there.Destroy();
        loaded.Clear();
    }

    /// <summary>Lets the files that could not be read be tried again.</summary>
    protected void ForgetFailures()
    {
        foreach (var (path, there) in loaded)
        {
            if (there.Asset is null)
                loaded.TryRemove(path, out _);
        }
    }
}
