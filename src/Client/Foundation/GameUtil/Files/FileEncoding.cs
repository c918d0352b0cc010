using System.Text;

namespace QUON.GameUtil;

/// <summary>Detects the encoding of a text file.</summary>
public static class FileEncoding
{
    public static Encoding GetType(string path) => GetType(File.OpenRead(path));

    /// <summary>Returns UTF-8, UTF-16 (by its byte-order mark) or <see cref="Encoding.Default"/>. Closes the stream.</summary>
    public static Encoding GetType(Stream stream)
    {
        using (stream)
        {
            byte[] content = new byte[checked((int)stream.Length)];
            stream.Position = 0;
            stream.ReadExactly(content);
            if (IsUTF8Bytes(content) || content is [0xEF, 0xBB, 0xBF, ..])
                return Encoding.UTF8;
            return content switch
            {
                [0xFE, 0xFF, ..] => Encoding.BigEndianUnicode,
                [0xFF, 0xFE, ..] => Encoding.Unicode,
                _ => Encoding.Default,
            };
        }
    }

    /// <summary>Whether the bytes have the structure of UTF-8. Throws when the last sequence is truncated.</summary>
    public static bool IsUTF8Bytes(byte[] data)
    {
        int following = 0;
        foreach (byte one in data)
        {
            int leadingOnes = BitOperations.LeadingZeroCount((uint)(byte)~one) - 24;
            if (following > 0)
            {
                if (leadingOnes != 1)
                    return false;
                following--;
            }
            else if (leadingOnes > 0)
            {
                if (leadingOnes is 1 or > 6)
                    return false;
                following = leadingOnes - 1;
            }
        }

        return following == 0 ? true : throw new InvalidDataException("非预期的byte格式");
    }
}
