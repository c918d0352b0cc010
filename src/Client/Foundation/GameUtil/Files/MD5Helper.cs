using System.Security.Cryptography;
using QUON.GameUtil.ErrCode;

namespace QUON.GameUtil.MD5API;

/// <summary>MD5 digests of bytes, files and whole folders.</summary>
public static class MD5Helper
{
    public static byte[] CreateMD5(byte[] data) => MD5.HashData(data);

    /// <summary>Formats a digest as lower-case hex.</summary>
    public static string FormatMD5(byte[] data) => Convert.ToHexStringLower(data);

    public static int BuildFileMd5(string? filename, out string filemd5)
    {
        filemd5 = "";
        if (string.IsNullOrEmpty(filename))
            return CErrCode.ERR_BASE_MD5_DIRECTORY_PARAMETER_ERROR;
        try
        {
            using FileStream file = File.OpenRead(filename);
            filemd5 = FormatMD5(MD5.HashData(file));
            return CErrCode.ERR_CommonSuccess;
        }
        catch (Exception e)
        {
            return FileFault.Report(e, CErrCode.ERR_ASSET_FILE_NOT_FOUND);
        }
    }

    /// <summary>Hashes the digests of all files below the folder, in path order, skipping those that can't be read.</summary>
    public static int BuildDirectoryMd5(string? dirPath, out string dirMD5)
    {
        dirMD5 = "";
        if (string.IsNullOrEmpty(dirPath))
            return CErrCode.ERR_BASE_MD5_DIRECTORY_PARAMETER_ERROR;
        int code = DirFileHelper.GetFileNames(dirPath, "*", isSearchChild: true, out string[]? files);
        if (code != CErrCode.ERR_CommonSuccess)
            return code;

        // The order in which files are enumerated differs between machines.
        Array.Sort(files!, StringComparer.Ordinal);
        var digests = new System.Text.StringBuilder();
        foreach (string file in files!)
        {
            BuildFileMd5(file, out string digest);
            digests.Append(digest);
        }

        dirMD5 = FormatMD5(CreateMD5(System.Text.Encoding.ASCII.GetBytes(digests.ToString())));
        return CErrCode.ERR_CommonSuccess;
    }
}
