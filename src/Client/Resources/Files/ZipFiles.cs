using System.IO.Compression;
using System.IO.Hashing;

namespace BrennAsset;

/// <summary>Extracts untrusted zip archives.</summary>
internal static class ZipFiles
{
    /// <summary>
    /// Extracts all files, overwriting existing ones, and returns the path of the last. Throws before writing if any would land outside the folder.
    /// </summary>
    public static string Extract(string archivePath, string folder)
    {
        using ZipArchive archive = ZipFile.OpenRead(archivePath);
        string root = Path.GetFullPath(folder).TrimEnd(Path.DirectorySeparatorChar) + Path.DirectorySeparatorChar;
        var targets = new List<(ZipArchiveEntry Entry, string Path)>(archive.Entries.Count);
        foreach (ZipArchiveEntry entry in archive.Entries)
        {
            string path = Path.GetFullPath(Path.Combine(root, entry.FullName));
            if (!path.StartsWith(root, StringComparison.Ordinal))
                throw new InvalidDataException($"The archive {archivePath} holds \"{entry.FullName}\", which lies outside the folder.");
            if (entry.Name.Length > 0)
                targets.Add((entry, path));
        }

        if (targets.Count == 0)
            throw new InvalidDataException($"The archive {archivePath} holds no file.");
        foreach (var (entry, path) in targets)
            Extract(entry, path);
        return targets[^1].Path;
    }

    /// <summary>Extracts only the entry with the target's file name. Throws if it is missing or longer than <paramref name="maxLength"/>.</summary>
    public static void ExtractOne(string archivePath, string targetPath, long maxLength)
    {
        using ZipArchive archive = ZipFile.OpenRead(archivePath);
        string name = Path.GetFileName(targetPath);
        ZipArchiveEntry entry = archive.GetEntry(name) ?? throw new InvalidDataException($"The archive {archivePath} does not contain {name}.");
        // The entry's stream ends at the declared length, so a false length can't get around the limit.
        if (entry.Length > maxLength)
            throw new InvalidDataException($"{name} in {archivePath} has {entry.Length} bytes; the limit is {maxLength}.");
        Extract(entry, targetPath);
    }

    /// <summary>The unpacked length of the file in a single-file archive.</summary>
    public static long UnpackedLength(string archivePath)
    {
        using ZipArchive archive = ZipFile.OpenRead(archivePath);
        return LastFile(archive).Length;
    }

    /// <summary>Unpacks the file of a single-file archive in memory.</summary>
    public static byte[] ReadSingleFile(byte[] data)
    {
        using var archive = new ZipArchive(new MemoryStream(data));
        using Stream file = LastFile(archive).Open();
        using var bytes = new MemoryStream();
        file.CopyTo(bytes);
        return bytes.ToArray();
    }

    private static ZipArchiveEntry LastFile(ZipArchive archive) => archive.Entries.Last(static entry => entry.Name.Length > 0);

    private static void Extract(ZipArchiveEntry entry, string path) => FileUtility.Replace(path, tempPath =>
    {
        entry.ExtractToFile(tempPath, overwrite: true);
        using FileStream file = File.OpenRead(tempPath);
        var crc = new Crc32();
        crc.Append(file);
        if (crc.GetCurrentHashAsUInt32() != entry.Crc32)
            throw new InvalidDataException($"The archive entry {entry.FullName} is damaged.");
    });
}
