using System.IO.Compression;
using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>An open asset bundle. The file format is 16 zero bytes followed by a zip archive. Main thread only.</summary>
public sealed class Bundle : EngineObject
{
    private const int HeaderLength = 16;

    // Compressing these again takes time and saves nothing.
    private static readonly HashSet<string> compressed = new(StringComparer.OrdinalIgnoreCase) { ".png", ".jpg", ".jpeg", ".ogg", ".mp3", ".zip", ".ttc" };

    private readonly AssetStore store;

    private Bundle(AssetStore store, BundleArchive source)
    {
        this.store = store;
        Source = source;
        Name = Path.GetFileNameWithoutExtension(source.Label);
        store.Enter(this);
    }

    /// <summary>The paths of all files in the bundle.</summary>
    public IReadOnlyList<string> Paths => Source.Index.Paths;

    /// <summary>True once an entry could not be read, which also happens silently to an asset that another one refers to.</summary>
    public bool HasReadErrors => Source.HasReadErrors;

    internal BundleArchive Source { get; }

    /// <summary>Opens a bundle file, which the caller closes with <see cref="Unload"/>. Returns null if it is missing or corrupt (logged).</summary>
    /// <remarks>
    /// <paramref name="offset"/> is ignored. Bytes may precede the archive only if the offsets in it count them, as in the files of <see cref="Write"/>.
    /// </remarks>
    public static Bundle? Open(string path, long offset = 0)
    {
        ArgumentNullException.ThrowIfNull(path);
        AssetStore store = Module<AssetStore>.Current;
        if (!File.Exists(path))
            return null;
        BundleArchive? archive = OpenArchive(store, path, () => Stream(path), out string error);
        if (archive != null)
            return new(store, archive);
        Log.Error(error);
        return null;
    }

    /// <summary>Opens a bundle file on a worker thread; returns null if the file is missing. The caller unloads the resulting bundle.</summary>
    public static Loading<Bundle>? OpenAsync(string path, long offset = 0)
    {
        ArgumentNullException.ThrowIfNull(path);
        AssetStore store = Module<AssetStore>.Current;
        if (!File.Exists(path))
            return null;
        var loading = new Loading<Bundle>(static late => late.Unload());
        // Capture the context now, so that the result can't be delivered to a later host.
        SynchronizationContext main = MainThread.Context;
        Task.Run(() =>
        {
            BundleArchive? archive = OpenArchive(store, path, () => Stream(path), out string error);
            main.Post(_ =>
            {
                if (archive == null)
                    Log.Error(error);
                loading.End(archive == null ? null : new(store, archive), error);
            }, null);
        });
        return loading;
    }

    /// <summary>Opens a bundle from memory without copying the array. Logs an error and returns null if it is corrupt.</summary>
    public static Bundle? Open(byte[] file)
    {
        ArgumentNullException.ThrowIfNull(file);
        AssetStore store = Module<AssetStore>.Current;
        BundleArchive? archive = OpenArchive(store, "a bundle in memory", () => new MemoryStream(file, writable: false), out string error);
        if (archive != null)
            return new(store, archive);
        Log.Error(error);
        return null;
    }

    /// <summary>Loads an asset by path or bare file name; null if it is missing, broken or of another type.</summary>
    /// <remarks>The bundle owns the asset and returns the same instance to every caller until it is destroyed.</remarks>
    public T? Load<T>(string path) where T : EngineObject
    {
        ArgumentNullException.ThrowIfNull(path);
        ThrowIfDestroyed();
        return Source.Index.Find(path) is { } found ? Source.Get(found).Asset as T : null;
    }

    /// <summary>Loads an asset and its dependencies in the background. The bundle owns the result; failures set <see cref="Loading{T}.Error"/>.</summary>
    public Loading<EngineObject> LoadAsync(string path, Type? type = null)
    {
        ArgumentNullException.ThrowIfNull(path);
        ThrowIfDestroyed();
        var loading = new Loading<EngineObject>();
        if (Source.Index.Find(path) is not { } found)
        {
            loading.End(null, $"\"{path}\" is not in {Source.Label}.");
            return loading;
        }

        store.Load(new AssetBatch([(Source, found)], () => loading.IsCancelled, progress => loading.Progress = progress, () =>
        {
            EngineObject? asset = Source.IsClosed ? null : Source.Get(found).Asset;
            if (type?.IsInstanceOfType(asset) == false)
                asset = null;
            loading.End(asset, asset is not null ? ""
                : Source.IsClosed ? $"{Source.Label} was closed."
                : $"\"{found}\" in {Source.Label} is broken or of another type.");
        }));
        return loading;
    }

    /// <summary>Loads all assets in the background. The bundle owns them; broken files are left out of the result.</summary>
    public Loading<EngineObject[]> LoadAllAsync()
    {
        ThrowIfDestroyed();
        var loading = new Loading<EngineObject[]>();
        (AssetSource, string)[] wanted = [.. Paths.Select(path => ((AssetSource)Source, path))];
        store.Load(new AssetBatch(wanted, () => loading.IsCancelled, progress => loading.Progress = progress, () =>
        {
            if (Source.IsClosed)
                loading.End(null, $"{Source.Label} was closed.");
            else
                loading.End([.. Paths.Select(path => Source.Get(path).Asset).OfType<EngineObject>()]);
        }));
        return loading;
    }

    /// <summary>Closes the bundle and, unless <paramref name="withAssets"/> is false, destroys all assets loaded from it.</summary>
    public void Unload(bool withAssets = true)
    {
        ThrowIfDestroyed();
        if (withAssets)
            Source.DestroyAssets();
        DestroyNow(this);
    }

    /// <summary>Writes a bundle file atomically. The output is deterministic: the same entries produce the same bytes.</summary>
    public static void Write(string path, IEnumerable<(string Path, byte[] Content)> entries)
    {
        ArgumentNullException.ThrowIfNull(path);
        ArgumentNullException.ThrowIfNull(entries);
        string tempPath = path + ".part";
        using (FileStream file = File.Create(tempPath))
        {
            file.Write(new byte[HeaderLength]);
            using var archive = new ZipArchive(file, ZipArchiveMode.Create);
            foreach (var (name, content) in entries)
            {
                CompressionLevel level = compressed.Contains(Path.GetExtension(name)) ? CompressionLevel.NoCompression : CompressionLevel.Optimal;
                ZipArchiveEntry entry = archive.CreateEntry(name, level);
                entry.LastWriteTime = new DateTimeOffset(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);
                using Stream stream = entry.Open();
                stream.Write(content);
            }
        }

        File.Move(tempPath, path, overwrite: true);
    }

    internal override void Remove()
    {
        base.Remove();
        store.Leave(this);
        Source.Close();
    }

    private static FileStream Stream(string path) => new(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);

    private static BundleArchive? OpenArchive(AssetStore store, string path, Func<Stream> open, out string error)
    {
        error = "";
        try
        {
            return new(store, path, open);
        }
        catch (Exception e)
        {
            error = $"The bundle {path} can't be opened: {e.Message}";
            return null;
        }
    }
}
