using Engine.Application;

namespace KXSDK.Common;

/// <summary>Files and folders of the SDK.</summary>
public static class FileUtils
{
    /// <summary>Deletes a file, or a folder with all that is in it.</summary>
    public static void Delete(string path)
    {
        if (File.Exists(path))
            File.Delete(path);
        else if (Directory.Exists(path))
            Directory.Delete(path, recursive: true);
    }

    /// <summary>The file's checksum in lower-case hexadecimal digits; empty when there is no file.</summary>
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
