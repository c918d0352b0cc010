namespace Content;

/// <summary>The files from which an edition is built. Those that stay the same are left alone: the builder goes by their times.</summary>
internal sealed class SourceFolder(string folder)
{
    private readonly HashSet<string> files = [];

    public void Write(string path, byte[] bytes)
    {
        string place = Add(path);
        if (File.Exists(place) && File.ReadAllBytes(place).AsSpan().SequenceEqual(bytes))
            return;
        Save(place, bytes);
    }

    /// <summary>Makes a picture or a sound, unless this very program has made it before.</summary>
    public void Make(string path, Func<byte[]> make)
    {
        string place = Add(path);
        if (File.GetLastWriteTimeUtc(place) < File.GetLastWriteTimeUtc(typeof(SourceFolder).Assembly.Location))
            Save(place, make());
    }

    /// <summary>Deletes what is there from an earlier time.</summary>
    public void RemoveOthers()
    {
        foreach (string gone in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Where(file => !files.Contains(file)))
            File.Delete(gone);
    }

    private string Add(string path)
    {
        string place = Path.GetFullPath(path, folder);
        files.Add(place);
        return place;
    }

    private static void Save(string place, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(place)!);
        File.WriteAllBytes(place, bytes);
    }
}
