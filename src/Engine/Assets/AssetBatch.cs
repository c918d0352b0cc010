namespace Engine.Assets;

/// <summary>An asynchronous load of several assets and their dependencies: decoded on a worker thread, created on the main thread.</summary>
/// <param name="Wanted">The source and path of each requested asset.</param>
/// <param name="IsCancelled">Returns true if the caller has cancelled the load.</param>
/// <param name="Progress">Receives the progress from 0 to 1, on either thread.</param>
/// <param name="Finish">Called on the main thread when the batch is done or cancelled.</param>
internal sealed record AssetBatch(IReadOnlyList<(AssetSource Source, string Path)> Wanted, Func<bool> IsCancelled, Action<float> Progress, Action Finish)
{
    private readonly List<(AssetSource Source, AssetFile File)> files = [];
    private readonly HashSet<(AssetSource, string)> seen = [];
    private int made;

    /// <summary>Reads and decodes the files, listing dependencies first. Runs on a worker thread.</summary>
    public void Decode()
    {
        for (int i = 0; i < Wanted.Count && !IsCancelled(); i++)
        {
            Decode(Wanted[i].Source, Wanted[i].Path);
            Progress(0.5f * (i + 1) / Wanted.Count);
        }
    }

    /// <summary>Creates the next asset; returns false once the batch is finished or cancelled.</summary>
    public bool MakeNext()
    {
        if (made == files.Count || IsCancelled())
        {
            foreach (var (source, file) in files)
                source.Forget(file.Path);
            return false;
        }

        var (owner, next) = files[made++];
        if (!owner.IsClosed)
            owner.Keep(next);
        Progress(0.5f + 0.5f * made / files.Count);
        return true;
    }

    private void Decode(AssetSource source, string path)
    {
        if (!seen.Add((source, path)) || source.IsLoaded(path))
            return;
        AssetFile file = source.DecodeAhead(path);
        foreach (string reference in file.Expected)
        {
            if (file.Find(reference) is var (other, found))
                Decode(other, found);
        }

        files.Add((source, file));
    }
}
