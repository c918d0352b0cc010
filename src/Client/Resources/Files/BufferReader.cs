using System.Buffers.Binary;
using System.Text;

namespace BrennAsset;

/// <summary>Reads the packages' binary format: little-endian numbers, and strings and arrays with a 16-bit length prefix.</summary>
public sealed class BufferReader(byte[]? data)
{
    private readonly byte[] buffer = data ?? [];
    private int index;

    public bool IsValid => buffer.Length > 0;

    public int Capacity => buffer.Length;

    internal int Remaining => buffer.Length - index;

    /// <summary>Where the next read begins.</summary>
    internal int Position
    {
        get => index;
        set => index = value;
    }

    public byte[] ReadBytes(int count) => Advance(count).ToArray();

    public bool ReadBool() => ReadByte() == 1;

    public byte ReadByte() => Advance(1)[0];

    public short ReadInt16() => BinaryPrimitives.ReadInt16LittleEndian(Advance(2));

    public ushort ReadUInt16() => BinaryPrimitives.ReadUInt16LittleEndian(Advance(2));

    public int ReadInt32() => BinaryPrimitives.ReadInt32LittleEndian(Advance(4));

    public uint ReadUInt32() => BinaryPrimitives.ReadUInt32LittleEndian(Advance(4));

    public long ReadInt64() => BinaryPrimitives.ReadInt64LittleEndian(Advance(8));

    public ulong ReadUInt64() => BinaryPrimitives.ReadUInt64LittleEndian(Advance(8));

    public string ReadUTF8() => Encoding.UTF8.GetString(ReadUTF8Bytes());

    public string[] ReadUTF8Array()
    {
        ushort count = ReadUInt16();
        if (count == 0)
            return [];
        var values = new string[count];
        for (int i = 0; i < count; i++)
            values[i] = ReadUTF8();
        return values;
    }

    public int[] ReadInt32Array()
    {
        ushort count = ReadUInt16();
        if (count == 0)
            return [];
        CheckReaderIndex(count * sizeof(int));
        var values = new int[count];
        for (int i = 0; i < count; i++)
            values[i] = ReadInt32();
        return values;
    }

    public long[] ReadInt64Array()
    {
        ushort count = ReadUInt16();
        if (count == 0)
            return [];
        CheckReaderIndex(count * sizeof(long));
        var values = new long[count];
        for (int i = 0; i < count; i++)
            values[i] = ReadInt64();
        return values;
    }

    /// <summary>Reads a string without decoding it.</summary>
    internal ReadOnlySpan<byte> ReadUTF8Bytes()
    {
        ushort count = ReadUInt16();
        if (count > Remaining)
            throw new ArgumentException($"A string of {count} bytes goes past the end of the data.");
        return Advance(count);
    }

    internal void SkipInt32Array() => Advance(ReadUInt16() * sizeof(int));

    /// <summary>Moves behind these bytes and returns true if they come next.</summary>
    internal bool SkipIfNext(ReadOnlySpan<byte> bytes)
    {
        bool isNext = buffer.AsSpan(index).StartsWith(bytes);
        index += isNext ? bytes.Length : 0;
        return isNext;
    }

    private ReadOnlySpan<byte> Advance(int length)
    {
        CheckReaderIndex(length);
        var span = new ReadOnlySpan<byte>(buffer, index, length);
        index += length;
        return span;
    }

    private void CheckReaderIndex(int length)
    {
        if ((uint)length > (uint)Remaining)
            throw new IndexOutOfRangeException($"{length} bytes at {index} go past the end of the data, which has {buffer.Length}.");
    }
}
