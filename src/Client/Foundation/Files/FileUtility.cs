using Engine.Application;

/// <summary>File and folder helpers. Backslashes in paths are treated as slashes.</summary>
public static class FileUtility
{
    public static long GetFileSize(string? fileName)
    {
        if (string.IsNullOrEmpty(fileName))
        {
            Log.Error("fileName is null");
            return 0;
        }

        if (!File.Exists(NormalizeSlashes(fileName)))
        {
            Log.Error(fileName + " does not exist");
            return 0;
        }

        try
        {
            using var file = new FileStream(NormalizeSlashes(fileName), FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
            return file.Length;
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return 0;
        }
    }

    /// <summary>Creates the folder and any missing parents.</summary>
    public static void CreateDirectory(string? path)
    {
        if (!string.IsNullOrEmpty(path))
            Directory.CreateDirectory(NormalizeSlashes(path));
    }

    /// <summary>Deletes a folder recursively. On drive C, only folders inside the client's own data folders may be deleted.</summary>
    public static void DeleteDirectory(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return;
        var directory = new DirectoryInfo(NormalizeSlashes(path));
        if (NormalizeSlashes(path).StartsWith("C:/", StringComparison.OrdinalIgnoreCase) && !IsInside(directory, Folders.Persistent) && !IsInside(directory, Folders.Temporary))
            Log.Error("It's dangerous to delete " + path);
        else if (directory.Exists)
            Delete(directory);
    }

    public static void DeleteFile(string? path)
    {
        path = NormalizeSlashes(path);
        if (File.Exists(path))
            File.Delete(path);
    }

    /// <summary>Lists files recursively, each folder's own before those of its subfolders.</summary>
    public static List<string> GetAllFiles(string? path)
    {
        var files = new List<string>();
        path = NormalizeSlashes(path);
        if (Directory.Exists(path))
            Collect(Path.GetFullPath(path), files);
        return files;
    }

    /// <summary>Writes a temporary file and renames it over the target, so the target is never half written. Logs and returns false on failure.</summary>
    public static bool SafelyWriteFile(string? path, string? writeStr) => SafelyWrite(path, temporary => File.WriteAllText(temporary, writeStr));

    public static bool SafelyWriteFile(string? path, byte[] bytes) => SafelyWrite(path, temporary => File.WriteAllBytes(temporary, bytes));

    /// <summary>The file name up to its first dot.</summary>
    public static string GetFileName(string? name) => GetFileNameWithSuffix(name).Split('.', 2)[0];

    public static string GetLowerFileName(string? name) => GetFileName(name).ToLowerInvariant();

    /// <summary>The file name including its extension.</summary>
    public static string GetFileNameWithSuffix(string? name)
    {
        string path = NormalizeSlashes(name);
        return path[(path.LastIndexOf('/') + 1)..];
    }

    public static string GetLowerFileNameWithSuffix(string? name) => GetFileNameWithSuffix(name).ToLowerInvariant();

    /// <summary>The folder part with a trailing slash. A name without any slash is treated as a folder.</summary>
    public static string GetDir(string? name)
    {
        string path = NormalizeSlashes(name);
        int end = path.LastIndexOf('/');
        return end >= 0 ? path[..(end + 1)] : path.Length > 0 ? path + "/" : "";
    }

    public static string RemoveRedundantSlash(string? path)
    {
        path ??= "";
        while (path.Contains(@"\\") || path.Contains("//"))
            path = path.Replace(@"\\", @"\").Replace("//", "/");
        return path;
    }

    /// <summary>Deletes a file, or a folder recursively, including read-only files.</summary>
    internal static void Delete(FileSystemInfo entry)
    {
        // For a symbolic link, delete only the link and not its target.
        if (entry.LinkTarget == null)
        {
            if (entry is DirectoryInfo directory)
                Array.ForEach(directory.GetFileSystemInfos(), Delete);
            else
                entry.Attributes = FileAttributes.Normal;
        }

        entry.Delete();
    }

    internal static string NormalizeSlashes(string? path) => (path ?? "").Replace('\\', '/');

    private static bool IsInside(DirectoryInfo directory, string folder) =>
        NormalizeSlashes(Path.TrimEndingDirectorySeparator(directory.FullName)).StartsWith(folder + "/", StringComparison.OrdinalIgnoreCase);

    private static void Collect(string directory, List<string> files)
    {
        foreach (string file in Directory.GetFiles(directory))
            files.Add(NormalizeSlashes(file));
        foreach (string inner in Directory.GetDirectories(directory))
            Collect(inner, files);
    }

    private static bool SafelyWrite(string? path, Action<string> write)
    {
        if (string.IsNullOrEmpty(path))
            return false;
        try
        {
            path = NormalizeSlashes(path);
            string temporary = path + ".temp";
            CreateDirectory(path[..Math.Max(0, path.LastIndexOf('/'))]);
            write(temporary);
            HeldFiles.Replace(temporary, path);
            return true;
        }
        catch (Exception e)
        {
            LeveledLog.Error("Failed to write file " + e.Message);
            return false;
        }
    }
}
