using System.Text;
using Engine.Application;

namespace BrennAsset;

/// <summary>File and directory helpers of the asset packages.</summary>
public static class FileUtility
{
    /// <summary>The text of a file; empty if the file doesn't exist.</summary>
    public static string ReadAllText(string filePath) => File.Exists(filePath) ? File.ReadAllText(filePath, Encoding.UTF8) : "";

    /// <summary>The bytes of a file; null if the file doesn't exist.</summary>
    public static byte[]? ReadAllBytes(string filePath) => File.Exists(filePath) ? File.ReadAllBytes(filePath) : null;

    public static void CreateFile(string filePath, string content) => CreateFile(filePath, Encoding.UTF8.GetBytes(content));

    /// <summary>Creates or replaces a file atomically, and creates its directory.</summary>
    public static void CreateFile(string filePath, byte[] data) => Replace(filePath, path => File.WriteAllBytes(path, data));

    public static void CreateFileDirectory(string filePath)
    {
        if (Path.GetDirectoryName(filePath) is { Length: > 0 } directory)
            CreateDirectory(directory);
    }

    public static void CreateDirectory(string directory) => Directory.CreateDirectory(directory);

    public static void ReCreateDirectory(string directory)
    {
        DeleteDirectory(directory);
        CreateDirectory(directory);
    }

    /// <summary>Copies a file over the destination. False if the source is missing or the copy fails; a failure is logged.</summary>
    public static bool SafeCopyFile(string sourceFile, string destFile)
    {
        try
        {
            if (!File.Exists(sourceFile))
                return false;
            Replace(destFile, path => File.Copy(sourceFile, path, overwrite: true));
            return true;
        }
        catch (Exception e)
        {
            BrennLogger.Exception(e);
            return false;
        }
    }

    public static long GetFileSize(string filePath) => new FileInfo(filePath).Length;

    /// <summary>Writes a temporary file and renames it, so that a full disk neither destroys the old file nor leaves half of the new one.</summary>
    /// <param name="write">Writes the content to the temporary path that it is given.</param>
    internal static void Replace(string filePath, Action<string> write)
    {
        CreateFileDirectory(filePath);
        string tempPath = filePath + ".tmp";
        try
        {
            write(tempPath);
            HeldFiles.Replace(tempPath, filePath);
        }
        catch
        {
            File.Delete(tempPath);
            throw;
        }
    }

    internal static void DeleteDirectory(string directory)
    {
        if (Directory.Exists(directory))
            Directory.Delete(directory, recursive: true);
    }
}
