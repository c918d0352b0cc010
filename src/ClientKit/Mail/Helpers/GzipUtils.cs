using System.IO.Compression;
using System.Text;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Converts between text and Base64 of its gzip stream. Null or empty input gives empty output; malformed input throws.</summary>
public static class GzipUtils
{
    public static string base64encode(byte[]? bytes) => bytes == null ? "" : Convert.ToBase64String(bytes);

    public static byte[] base64decode(string? text) => string.IsNullOrEmpty(text) ? [] : Convert.FromBase64String(text);

    public static string gzip(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return "";
        using var packed = new MemoryStream();
        using (var stream = new GZipStream(packed, CompressionMode.Compress, leaveOpen: true))
            stream.Write(Encoding.UTF8.GetBytes(text));
        return Convert.ToBase64String(packed.GetBuffer(), 0, (int)packed.Length);
    }

    public static string unGzip(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return "";
        using var stream = new GZipStream(new MemoryStream(base64decode(text)), CompressionMode.Decompress);
        using var plain = new MemoryStream();
        stream.CopyTo(plain);
        return Encoding.UTF8.GetString(plain.GetBuffer(), 0, (int)plain.Length);
    }
}
