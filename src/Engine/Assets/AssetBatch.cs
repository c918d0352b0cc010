namespace Engine.Assets;

/// <summary>Assets that are loaded without holding up the frame, with all that they refer to.</summary>
/// <param name="Wanted">Where they are.</param>
/// <param name="IsGivenUp">Whether nobody waits any more.</param>
/// <param name="Progress">Is told how far it is.</param>
/// <param name="Finish">Comes at the end, on the main thread.</param>
internal sealed record AssetBatch(IReadOnlyList<(AssetSource Source, string Path)> Wanted, Func<bool> IsGivenUp, Action<float> Progress, Action Finish)
{
    private readonly List<(AssetSource Source, AssetFile File)> files = [];
    private readonly HashSet<(AssetSource, string)> seen = [];
    private int made;

    /// <summary>On any thread: reads and decodes, what is referred to first.</summary>
    public void Decode()
    {
        for (int i = 0; i < Wanted.Count && !IsGivenUp(); i++)
        {
            Decode(Wanted[i].Source, Wanted[i].Path);
            Progress(0.5f * (i + 1) / Wanted.Count);
        }
    }

    /// <summary>Makes one asset; false when all are made.</summary>
    public bool MakeNext()
    {
        if (made == files.Count || IsGivenUp())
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
            if (source.Store.Find(source, reference) is var (other, found))
                Decode(other, found);
        }

        files.Add((source, file));
    }
}
