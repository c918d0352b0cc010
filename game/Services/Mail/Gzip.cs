/*
 * Compresses bytes into a gzip stream in memory, which is complete only once the compressor is
 * disposed.
 */
using System.IO.Compression;

namespace Services.Mail;

internal static class Gzip
{
    public static byte[] Pack(byte[] bytes)
    {
        var packed = new MemoryStream();
        using (var gzip = new GZipStream(packed, CompressionLevel.Fastest))
            gzip.Write(bytes);
        return packed.ToArray();
    }
}
