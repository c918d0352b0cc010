using System.Collections.Concurrent;
using System.Collections.Immutable;
using System.Diagnostics;
using Engine.Application;

namespace Engine.Assets;

/// <summary>Holds the open bundles and the built-in resources, and runs asynchronous loads.</summary>
internal sealed class AssetStore(AssetKinds kinds, AppState appState)
{
    private readonly ConcurrentQueue<AssetBatch> decoded = new();
    // Dequeued rather than peeked: after TryPeek, ConcurrentQueue keeps dequeued items alive, which burdens the GC.
    private AssetBatch? making;
    private ImmutableArray<Bundle> bundles = [];

    public AssetKinds Kinds => kinds;

    /// <summary>The open bundles, most recently opened first. Safe to read from any thread.</summary>
    public ImmutableArray<Bundle> Bundles => bundles;

    public ResourceFolder BuiltIns => field ??= new(this, appState.Program + "/resources");

    public void Enter(Bundle bundle) => ImmutableInterlocked.Update(ref bundles, static (all, one) => all.Insert(0, one), bundle);

    public void Leave(Bundle bundle) => ImmutableInterlocked.Update(ref bundles, static (all, one) => all.Remove(one), bundle);

    /// <summary>
    /// Finds a file by its path or bare name, first in the referring file's own source, then in the open bundles from newest to oldest.
    /// Of several files with that name, the one in <paramref name="folder"/> wins.
    /// </summary>
    public (AssetSource Source, string Path)? Find(AssetSource? own, string folder, string name) => name.Contains('/')
        ? First(own, static (index, path) => index.FindPath(path), name)
        : First(own, static (index, path) => index.FindPath(path), folder + name) ?? First(own, static (index, name) => index.FindName(name), name);

    /// <summary>Starts decoding a batch on the thread pool; <see cref="Run"/> finishes it on the main thread.</summary>
    public void Load(AssetBatch batch) => Task.Run(() =>
    {
        try
        {
            batch.Decode();
        }
        finally
        {
            // Even after an error the batch must finish, or its callers would wait forever.
            decoded.Enqueue(batch);
        }
    }).Forget();

    /// <summary>Creates decoded assets until this frame's time budget is used up.</summary>
    public void Run()
    {
        if (making == null && decoded.IsEmpty)
            return;
        long start = Stopwatch.GetTimestamp();
        double allowed = appState.LoadPriority switch { LoadPriority.Low => 2, LoadPriority.Normal => 5, _ => 50 };
        while (making != null || decoded.TryDequeue(out making))
        {
            AssetBatch batch = making;
            if (!batch.MakeNext())
            {
                making = null;
                batch.Finish();
            }

            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds >= allowed)
                return;
        }
    }

    /// <summary>Closes all bundle files at shutdown.</summary>
    public void Close()
    {
        foreach (Bundle bundle in Bundles)
            bundle.Source.Close();
    }

    private (AssetSource Source, string Path)? First(AssetSource? own, Func<PathIndex, string, string?> find, string name)
    {
        if (own != null && find(own.Index, name) is { } near)
            return (own, near);
        foreach (Bundle bundle in Bundles)
        {
            if (find(bundle.Source.Index, name) is { } path)
                return (bundle.Source, path);
        }

        return null;
    }
}
