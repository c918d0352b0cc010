using System.IO.Hashing;
using System.Security.Cryptography;
using System.Text;
using Engine.Application;

namespace BrennAsset;

/// <summary>Hashes as lower-case hex strings. A file that can't be read logs the error and gives an empty string.</summary>
public static class HashUtility
{
    public static string StringMD5(string str) => BytesMD5(Encoding.UTF8.GetBytes(str));

    public static string BytesMD5(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));

    public static string StreamMD5(Stream stream) => Convert.ToHexStringLower(MD5.HashData(stream));

    public static string FileMD5(string filePath) => HashFile(filePath, StreamMD5);

    public static string StringSHA1(string str) => BytesSHA1(Encoding.UTF8.GetBytes(str));

    public static string BytesSHA1(byte[] bytes) => Convert.ToHexStringLower(SHA1.HashData(bytes));

    public static string StreamSHA1(Stream stream) => Convert.ToHexStringLower(SHA1.HashData(stream));

    public static string FileSHA1(string filePath) => HashFile(filePath, StreamSHA1);

    /// <summary>The CRC-32 of the UTF-8 bytes, in little-endian byte order.</summary>
    public static string StringCRC32(string str) => BytesCRC32(Encoding.UTF8.GetBytes(str));

    public static string BytesCRC32(byte[] bytes) => Convert.ToHexStringLower(Crc32.Hash(bytes));

    public static string StreamCRC32(Stream stream)
    {
        var crc = new Crc32();
        crc.Append(stream);
        return Convert.ToHexStringLower(crc.GetCurrentHash());
    }

    public static string FileCRC32(string filePath) => HashFile(filePath, StreamCRC32);

    private static string HashFile(string path, Func<Stream, string> hash)
    {
        try
        {
            using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read, 1 << 16);
            return hash(file);
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return "";
        }
    }
}
