using System.Collections.Concurrent;
using System.Collections.Immutable;
using System.Diagnostics;
using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>The open bundles, the built-in resources, and the loads that are on their way.</summary>
internal sealed class AssetStore(AssetKinds kinds, AppFacts facts)
{
    private readonly ConcurrentQueue<AssetBatch> decoded = new();
    // Taken out at once: what a queue has once been asked to show it holds for long, and the collector carries all of it along.
    private AssetBatch? making;
    private ImmutableArray<Bundle> bundles = [];

    public AssetKinds Kinds => kinds;

    /// <summary>The latest first. Read by all threads.</summary>
    public ImmutableArray<Bundle> Bundles => bundles;

    public ResourceFolder BuiltIns => field ??= new(this, facts.Program + "/resources");

    public void Enter(Bundle bundle) => ImmutableInterlocked.Update(ref bundles, static (all, one) => all.Insert(0, one), bundle);

    public void Leave(Bundle bundle) => ImmutableInterlocked.Update(ref bundles, static (all, one) => all.Remove(one), bundle);

    /// <summary>Where a path leads, seen from a file: its own bundle counts first, then the latest opened one.</summary>
    public (AssetSource Source, string Path)? Find(AssetSource? own, string name)
    {
        if (own?.Index.Find(name) is { } near)
            return (own, near);
        for (Likeness likeness = Likeness.Exact; likeness <= Likeness.FileName; likeness++)
        {
            foreach (Bundle bundle in Bundles)
            {
                if (bundle.Source.Index.Find(name, likeness) is { } path)
                    return (bundle.Source, path);
            }
        }

        return null;
    }

    /// <summary>Reads and decodes on another thread, makes on this one, then calls back.</summary>
    public void Load(AssetBatch batch) => Task.Run(() =>
    {
        batch.Decode();
        decoded.Enqueue(batch);
    });

    /// <summary>Makes what was decoded, for as long as the frame allows.</summary>
    public void Run()
    {
        if (making == null && decoded.IsEmpty)
            return;
        long start = Stopwatch.GetTimestamp();
        double allowed = facts.LoadPriority switch { LoadPriority.Low => 2, LoadPriority.Normal => 5, _ => 50 };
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

    /// <summary>How a file refers to an asset; null when it came from none that is open.</summary>
    public string? ReferenceTo(EngineObject asset)
    {
        foreach (Bundle bundle in Bundles)
        {
            if (bundle.Source.NameOf(asset) is { } path)
                return "@" + path;
        }

        return BuiltIns.NameOf(asset) is { } name ? "!" + name : null;
    }

    /// <summary>The world ends: no file stays open.</summary>
    public void Close()
    {
        foreach (Bundle bundle in Bundles)
            bundle.Source.Close();
    }
}
