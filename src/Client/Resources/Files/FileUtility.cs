using System.Text;

namespace BrennAsset;

/// <summary>Whole files of the asset packages.</summary>
public static class FileUtility
{
    /// <summary>The text of a file, empty when there is none.</summary>
    public static string ReadAllText(string filePath) => File.Exists(filePath) ? File.ReadAllText(filePath, Encoding.UTF8) : "";

    /// <summary>The bytes of a file, null when there is none.</summary>
    public static byte[]? ReadAllBytes(string filePath) => File.Exists(filePath) ? File.ReadAllBytes(filePath) : null;

    public static void CreateFile(string filePath, string content) => CreateFile(filePath, Encoding.UTF8.GetBytes(content));

    /// <summary>Writes a whole file in place of the one that is there.</summary>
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

    /// <summary>Copies a file if it is there. An error is logged and gives false.</summary>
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

    /// <summary>Puts a new file in the place of one that may be there, once it is whole: a full disk must not cost the old one, nor leave half of the new.</summary>
    /// <param name="write">Writes it to the path that it is given.</param>
    internal static void Replace(string filePath, Action<string> write)
    {
        CreateFileDirectory(filePath);
        string unfinished = filePath + ".tmp";
        try
        {
            write(unfinished);
            File.Move(unfinished, filePath, overwrite: true);
        }
        catch
        {
            File.Delete(unfinished);
            throw;
        }
    }

    internal static void DeleteDirectory(string directory)
    {
        if (Directory.Exists(directory))
            Directory.Delete(directory, recursive: true);
    }
}
