using BrennAsset;

namespace Builder;

/// <summary>An input file of a package.</summary>
/// <param name="Path">Its path in the package: the asset's path.</param>
/// <param name="Stamp">A fingerprint that changes with the content.</param>
/// <param name="Size">Its length in bytes.</param>
/// <param name="Read">Returns the file's bytes.</param>
public sealed record SourceFile(string Path, string Stamp, long Size, Func<byte[]> Read)
{
    public string Folder => Path[..Math.Max(0, Path.LastIndexOf('/'))];

    public string Name => Path[(Path.LastIndexOf('/') + 1)..];

    public string Extension => System.IO.Path.GetExtension(Path).ToLowerInvariant();

    /// <summary>The UTF-8 text of a JSON file, without the byte order mark that some editors write.</summary>
    public ReadOnlyMemory<byte> ReadJson()
    {
        byte[] bytes = Read();
        if (bytes is [0xFF, 0xFE, ..] or [0xFE, 0xFF, ..])
            throw new ContentException($"{Path} is saved as UTF-16: save it as UTF-8.");
        return bytes.AsMemory(bytes.AsSpan().StartsWith("\uFEFF"u8) ? 3 : 0);
    }

    /// <summary>All files of a folder in a fixed order; none when there is no folder. Hidden ones and those at its root are not content.</summary>
    public static List<SourceFile> ReadFolder(string folder)
    {
        if (!Directory.Exists(folder))
            return [];
        var files = new List<SourceFile>();
        foreach (FileInfo file in new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories))
        {
            string path = System.IO.Path.GetRelativePath(folder, file.FullName).Replace('\\', '/');
            if (path.Contains('/') && !path.Split('/').Any(part => part.StartsWith('.')))
                files.Add(new SourceFile(path, $"{file.Length}:{file.LastWriteTimeUtc.Ticks}", file.Length, () => File.ReadAllBytes(file.FullName)));
        }

        files.Sort((a, b) => string.CompareOrdinal(a.Path, b.Path));
        return files;
    }

    /// <summary>A generated file that exists only in memory.</summary>
    public static SourceFile Made(string path, byte[] content) => new(path, HashUtility.BytesMD5(content), content.Length, () => content);
}
