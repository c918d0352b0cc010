using Engine.Application;
using ICSharpCode.SharpZipLib.Zip;

namespace QUON.Common;

/// <summary>Copies and empties folders, and creates zip archives.</summary>
public static class FileUtils
{
    /// <summary>Copies a folder's contents, skipping paths that end in one of <paramref name="filterExt"/> and folders whose path contains ".git".</summary>
    public static void CopyDirectory(string? srcdir, string? destdir, string[]? filterExt = null)
    {
        if (string.IsNullOrEmpty(srcdir) || string.IsNullOrEmpty(destdir))
            return;
        // List everything before writing: the target may be inside the source.
        var files = new List<(string Source, string Target)>();
        Collect(srcdir, destdir, filterExt ?? [], files);
        foreach ((string source, string target) in files)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(source, target, overwrite: true);
        }
    }

    /// <summary>Empties a folder, creating it if necessary.</summary>
    public static void ClearDirectory(string dir) => Array.ForEach(Directory.CreateDirectory(dir).GetFileSystemInfos(), FileUtility.Delete);

    /// <summary>Returns true when the folder already exists; otherwise creates it and returns false.</summary>
    public static bool CheckAndCreateFolder(string folder)
    {
        if (Directory.Exists(folder))
            return true;
        try
        {
            Directory.CreateDirectory(folder);
        }
        catch (Exception e)
        {
            LeveledLog.Warning("CreateDirectory : " + e.Message);
        }

        return false;
    }

    /// <summary>Zips files into a new archive, without their folder paths. On failure it deletes the archive and rethrows.</summary>
    public static void ZipFile(List<string>? filesToZip, string zipedFileName, string? password = null)
    {
        if (filesToZip is null or [])
            return;
        try
        {
            FileUtility.CreateDirectory(Path.GetDirectoryName(zipedFileName));
            using var archive = new ZipOutputStream(File.Create(zipedFileName)) { Password = password };
            foreach (string path in filesToZip)
            {
                using FileStream file = File.OpenRead(path);
                archive.PutNextEntry(new ZipEntry(Path.GetFileName(path)) { DateTime = File.GetLastWriteTime(path), IsUnicodeText = true });
                file.CopyTo(archive);
                archive.CloseEntry();
            }
        }
        catch (Exception e)
        {
            LeveledLog.Error(e.ToString());
            FileUtility.DeleteFile(zipedFileName);
            throw;
        }
    }

    private static void Collect(string source, string target, string[] excluded, List<(string Source, string Target)> files)
    {
        foreach (FileSystemInfo entry in new DirectoryInfo(source).GetFileSystemInfos())
        {
            string from = Path.Combine(source, entry.Name), to = Path.Combine(target, entry.Name);
            if (entry is FileInfo)
            {
                if (!EndsInOneOf(to, excluded))
                    files.Add((from, to));
            }
            else if (!EndsInOneOf(FileUtility.NormalizeSlashes(from), excluded) && !from.Contains(".git", StringComparison.OrdinalIgnoreCase))
            {
                Collect(from, to, excluded, files);
            }
        }
    }

    private static bool EndsInOneOf(string path, string[] endings) => Array.Exists(endings, ending => path.EndsWith(ending, StringComparison.Ordinal));
}
