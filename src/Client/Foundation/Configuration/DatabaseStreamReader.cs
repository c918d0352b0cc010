using System.Buffers.Binary;
using System.Text;

namespace QUON.Common.Config;

/// <summary>Reads little-endian numbers and length-prefixed strings. Throws when the stream ends early.</summary>
public static class DatabaseStreamReader
{
    /// <summary>In bytes.</summary>
    internal const int MaxNameLength = 1024;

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

    /// <summary>Reads a UTF-8 name with a two-byte length prefix.</summary>
    internal static string ReadName(Stream stream, Span<byte> buffer) => ReadText(stream, ReadUShort(stream), buffer);

    /// <summary>Reads a UTF-8 name with a one-byte length prefix.</summary>
    internal static string ReadShortName(Stream stream, Span<byte> buffer)
    {
        stream.ReadExactly(buffer[..1]);
        return ReadText(stream, buffer[0], buffer);
    }

    /// <summary>Returns the count, or throws when the rest of the stream is too short for it, so that a corrupt count allocates nothing.</summary>
    internal static int CheckCount(Stream stream, long count, int minSize = 1)
    {
        long left = stream.Length - stream.Position;
        if (count < 0 || count * minSize > left)
            throw new InvalidDataException($"{count} entries of at least {minSize} bytes don't fit into the {left} bytes after {stream.Position}.");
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
