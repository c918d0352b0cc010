namespace Content;

/// <summary>An edition's source folder. Unchanged files are not rewritten, because the builder's cache goes by timestamps.</summary>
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

    /// <summary>Generates a file, unless the existing one is newer than this assembly.</summary>
    public void Make(string path, Func<byte[]> make)
    {
        string place = Add(path);
        if (File.GetLastWriteTimeUtc(place) < File.GetLastWriteTimeUtc(typeof(SourceFolder).Assembly.Location))
            Save(place, make());
    }

    /// <summary>Deletes the files that this run has not written or kept.</summary>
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
