using System.Buffers.Binary;
using System.Text;

namespace BrennAsset;

/// <summary>Writes what <see cref="BufferReader"/> reads, into a buffer of a fixed size.</summary>
public sealed class BufferWriter(int capacity)
{
    private readonly byte[] buffer = new byte[capacity];
    private int index;

    public int Capacity => buffer.Length;

    public void Clear() => index = 0;

    /// <summary>Copies the bytes written so far to a stream.</summary>
    public void WriteToStream(Stream stream) => stream.Write(buffer, 0, index);

    public void WriteBytes(byte[] data) => data.CopyTo(Advance(data.Length));

    public void WriteBool(bool value) => WriteByte(value ? (byte)1 : (byte)0);

    public void WriteByte(byte value) => Advance(1)[0] = value;

    public void WriteInt16(short value) => BinaryPrimitives.WriteInt16LittleEndian(Advance(2), value);

    public void WriteUInt16(ushort value) => BinaryPrimitives.WriteUInt16LittleEndian(Advance(2), value);

    public void WriteInt32(int value) => BinaryPrimitives.WriteInt32LittleEndian(Advance(4), value);

    public void WriteUInt32(uint value) => BinaryPrimitives.WriteUInt32LittleEndian(Advance(4), value);

    public void WriteInt64(long value) => BinaryPrimitives.WriteInt64LittleEndian(Advance(8), value);

    public void WriteUInt64(ulong value) => BinaryPrimitives.WriteUInt64LittleEndian(Advance(8), value);

    public void WriteUTF8(string? value)
    {
        value ??= "";
        int count = Encoding.UTF8.GetByteCount(value);
        if (count > ushort.MaxValue)
            throw new FormatException($"Write string length cannot be greater than {ushort.MaxValue} !");
        WriteUInt16((ushort)count);
        Encoding.UTF8.GetBytes(value, Advance(count));
    }

    public void WriteUTF8Array(string[]? values)
    {
        WriteCount(values);
        foreach (string value in values ?? [])
            WriteUTF8(value);
    }

    public void WriteInt32Array(int[]? values)
    {
        WriteCount(values);
        foreach (int value in values ?? [])
            WriteInt32(value);
    }

    public void WriteInt64Array(long[]? values)
    {
        WriteCount(values);
        foreach (long value in values ?? [])
            WriteInt64(value);
    }

    private void WriteCount(Array? values)
    {
        int count = values?.Length ?? 0;
        if (count > ushort.MaxValue)
            throw new FormatException($"Write array length cannot be greater than {ushort.MaxValue} !");
        WriteUInt16((ushort)count);
    }

    private Span<byte> Advance(int length)
    {
        CheckWriterIndex(length);
        var span = new Span<byte>(buffer, index, length);
        index += length;
        return span;
    }

    private void CheckWriterIndex(int length)
    {
        if (length > buffer.Length - index)
            throw new IndexOutOfRangeException($"{length} bytes at {index} go past the end of the buffer, which has {buffer.Length}.");
    }
}
