using System.Buffers.Binary;
using System.Text;

namespace QUON.Common.Config;

/// <summary>Reads little-endian numbers and texts of a known length. A file that ends too soon is an error.</summary>
public static class DatabaseStreamReader
{
    /// <summary>The longest name in a file, in bytes.</summary>
    internal const int LongestName = 1024;

    public static ushort ReadUShort(Stream stream)
    {
        Span<byte> bytes = stackalloc byte[sizeof(ushort)];
        stream.ReadExactly(bytes);
        return BinaryPrimitives.ReadUInt16LittleEndian(bytes);
    }

    public static int ReadInt(Stream stream) => (int)ReadUInt(stream);

    public static uint ReadUInt(Stream stream)
    {
        Span<byte> bytes = stackalloc byte[sizeof(uint)];
        stream.ReadExactly(bytes);
        return BinaryPrimitives.ReadUInt32LittleEndian(bytes);
    }

    /// <summary>A name after its length in two bytes.</summary>
    internal static string ReadName(Stream stream, Span<byte> buffer) => ReadText(stream, ReadUShort(stream), buffer);

    /// <summary>A name after its length in one byte.</summary>
    internal static string ReadShortName(Stream stream, Span<byte> buffer)
    {
        stream.ReadExactly(buffer[..1]);
        return ReadText(stream, buffer[0], buffer);
    }

    /// <summary>Refuses a count or length that the rest of the file can't hold, before memory is taken for it.</summary>
    internal static int Backed(Stream stream, long count, int leastSize = 1)
    {
        long left = stream.Length - stream.Position;
        if (count < 0 || count * leastSize > left)
            throw new InvalidDataException($"{count} entries of at least {leastSize} bytes don't fit into the {left} bytes after {stream.Position}.");
        return (int)count;
    }

    private static string ReadText(Stream stream, int length, Span<byte> buffer)
    {
        if (length > buffer.Length)
            throw new InvalidDataException($"A name of {length} bytes at {stream.Position} is longer than {buffer.Length}.");
        stream.ReadExactly(buffer[..length]);
        return Encoding.UTF8.GetString(buffer[..length]);
    }
}
