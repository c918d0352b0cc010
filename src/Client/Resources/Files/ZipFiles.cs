using System.IO.Compression;

namespace BrennAsset;

/// <summary>Unpacks archives that came from elsewhere.</summary>
internal static class ZipFiles
{
    /// <summary>Extracts all files over those that are there, and gives the path of the last one. An archive of which a file would land outside the folder is refused as a whole.</summary>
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
            FileUtility.Replace(path, unfinished => entry.ExtractToFile(unfinished, overwrite: true));
        return targets[^1].Path;
    }

    /// <summary>The one file of an archive in memory.</summary>
    public static byte[] ReadOnly(byte[] data)
    {
        using var archive = new ZipArchive(new MemoryStream(data));
        using Stream file = archive.Entries.Last(entry => entry.Name.Length > 0).Open();
        using var bytes = new MemoryStream();
        file.CopyTo(bytes);
        return bytes.ToArray();
    }
}
