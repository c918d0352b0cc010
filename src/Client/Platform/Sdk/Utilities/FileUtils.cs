using Engine.Application;

namespace KXSDK.Common;

public static class FileUtils
{
    /// <summary>Deletes a file, or a folder recursively. Does nothing if the path doesn't exist.</summary>
    public static void Delete(string path)
    {
        if (File.Exists(path))
            File.Delete(path);
        else if (Directory.Exists(path))
            Directory.Delete(path, recursive: true);
    }

    /// <summary>Returns the file's MD5 hash in lower-case hex. Logs and returns an empty string if the file doesn't exist.</summary>
    public static string MD5(string path)
    {
        try
        {
            using FileStream file = File.OpenRead(path);
            return Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(file));
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException)
        {
            Log.Error(e.Message);
            return "";
        }
    }
}
