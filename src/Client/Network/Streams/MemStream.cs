using System.Buffers.Binary;
using System.Text;

namespace QUONNetwork;

/// <summary>A little-endian stream over a byte array. The first four bytes are a header with the total length; the payload follows.</summary>
public class MemStream : IStream
{
    private protected const int HeaderSize = 4;
    private const int DefaultSize = 10240;

    private protected int _Pos;
    private protected int _DataSize;
    private byte[] buffer;

    // High-water mark: all bytes from here on are zero. Exposing Buffer moves it to the end, since callers can write anywhere.
    private int written;

    public MemStream(bool inputStream) : this(DefaultSize, inputStream) { }

    public MemStream(int len, bool inputStream) : base(inputStream)
    {
        buffer = new byte[len];
        _Pos = HeaderSize;
        _DataSize = len;
    }

    /// <summary>Reads a copy of the first <paramref name="len"/> bytes, starting at offset 0 or after the header.</summary>
    public MemStream(byte[] buf, int len, bool setPos0) : base(inputStream: true)
    {
        buffer = buf.AsSpan(0, len).ToArray();
        _Pos = setPos0 ? 0 : HeaderSize;
        _DataSize = written = len;
    }

    /// <summary>Reads a copy of <paramref name="len"/> bytes from an offset, zero-padded when the array is too short.</summary>
    public MemStream(byte[] buf, int len, int offsetPos) : base(inputStream: true)
    {
        buffer = new byte[len];
        ReadOnlySpan<byte> rest = buf.AsSpan(Math.Min(offsetPos, buf.Length));
        rest[..Math.Min(len, rest.Length)].CopyTo(buffer);
        _Pos = HeaderSize;
        _DataSize = written = len;
    }

    /// <summary>Reads the array in place, starting at offset 0.</summary>
    public MemStream(byte[]? buf) : base(inputStream: true) => SetData(buf);

    /// <summary>The backing array, not a copy.</summary>
    public byte[] Buffer
    {
        get
        {
            written = buffer.Length;
            return buffer;
        }
    }

    /// <summary>The payload length: the total when reading, the bytes written so far when writing.</summary>
    public virtual uint Length => _InputStream ? LengthR : LengthS;

    public uint LengthR => (uint)Math.Max(0, _DataSize - HeaderSize);

    public uint LengthS => (uint)Math.Max(0, _Pos - HeaderSize);

    public uint BufferLengthR => (uint)Math.Max(0, buffer.Length - HeaderSize);

    public bool End => _Pos == Length;

    /// <summary>The header and the payload.</summary>
    internal ReadOnlySpan<byte> Message => buffer.AsSpan(0, (int)Length + HeaderSize);

    /// <summary>Uses the array in place, starting at offset 0.</summary>
    [MemberNotNull(nameof(buffer))]
    public void SetData(byte[]? buf)
    {
        buffer = buf ?? [];
        _Pos = 0;
        _DataSize = written = buffer.Length;
    }

    public virtual int GetPos() => _Pos;

    public void SetPos(int pos) => _Pos = Math.Max(0, pos);

    public void Move(int length) => _Pos = (int)Math.Clamp((long)_Pos + length, 0, Length);

    public override void Serial(ref int val)
    {
        Span<byte> next = Next(sizeof(int));
        if (_InputStream)
            val = BinaryPrimitives.ReadInt32LittleEndian(next);
        else
            BinaryPrimitives.WriteInt32LittleEndian(next, val);
    }

    public override void Serial(ref uint val)
    {
        int raw = (int)val;
        Serial(ref raw);
        val = (uint)raw;
    }

    public override void Serial(ref short val)
    {
        Span<byte> next = Next(sizeof(short));
        if (_InputStream)
            val = BinaryPrimitives.ReadInt16LittleEndian(next);
        else
            BinaryPrimitives.WriteInt16LittleEndian(next, val);
    }

    public override void Serial(ref ushort val)
    {
        short raw = (short)val;
        Serial(ref raw);
        val = (ushort)raw;
    }

    public override void Serial(ref byte val)
    {
        ref byte next = ref Next(1)[0];
        if (_InputStream)
            val = next;
        else
            next = val;
    }

    public override void Serial(ref bool val)
    {
        byte raw = val ? (byte)1 : (byte)0;
        Serial(ref raw);
        val = raw != 0;
    }

    public override void Serial(ref float val)
    {
        int raw = BitConverter.SingleToInt32Bits(val);
        Serial(ref raw);
        val = BitConverter.Int32BitsToSingle(raw);
    }

    public override void Serial(ref double val)
    {
        Span<byte> next = Advance(sizeof(double));
        if (_InputStream)
            val = BinaryPrimitives.ReadDoubleLittleEndian(next);
        else
            BinaryPrimitives.WriteDoubleLittleEndian(next, val);
    }

    public override void Serial(ref ulong val)
    {
        Span<byte> next = Next(sizeof(ulong));
        if (_InputStream)
            val = BinaryPrimitives.ReadUInt64LittleEndian(next);
        else
            BinaryPrimitives.WriteUInt64LittleEndian(next, val);
    }

    public override void Serial(ref string val)
    {
        int count = _InputStream ? 0 : Encoding.UTF8.GetByteCount(val);
        Serial(ref count);
        SerialText(ref val, count);
    }

    /// <summary>Reads or writes a byte count followed by the bytes.</summary>
    public override void Serial(MemoryStream val)
    {
        int count = (int)val.Length;
        Serial(ref count);
        if (_InputStream)
            val.Write(Next(count));
        val.Position = 0;
        if (!_InputStream)
            val.ReadExactly(Next(count));
    }

    /// <summary>Reads or writes a count followed by the elements. Throws when the count read exceeds the array's length.</summary>
    public override void SerialCont(int[] val)
    {
        for (int i = 0, count = SerialCount(val); i < count; i++)
            Serial(ref val[i]);
    }

    /// <inheritdoc cref="SerialCont(int[])"/>
    public override void SerialCont(uint[] val)
    {
        for (int i = 0, count = SerialCount(val); i < count; i++)
            Serial(ref val[i]);
    }

    /// <inheritdoc cref="SerialCont(int[])"/>
    public override void SerialCont(bool[] val)
    {
        for (int i = 0, count = SerialCount(val); i < count; i++)
            Serial(ref val[i]);
    }

    public override void SerialBuffer(byte[] buf, int start, int len)
    {
        Span<byte> part = buf.AsSpan(start, len);
        if (_InputStream)
            Next(len).CopyTo(part);
        else
            part.CopyTo(Next(len));
    }

    public override void SerialBit(ref bool val)
    {
        byte raw = val ? (byte)1 : (byte)0;
        Serial(ref raw);
        val = raw != 0;
    }

    /// <summary>Reads or writes a count followed by UTF-16 code units.</summary>
    public override void SerialUnicodeString(ref string val)
    {
        uint count = _InputStream ? 0 : (uint)val.Length;
        Serial(ref count);
        if (!_InputStream)
        {
            foreach (char unit in val)
            {
                ushort raw = unit;
                Serial(ref raw);
            }

            return;
        }

        val = "";
        if (count > (long)Length - _Pos + HeaderSize)
            throw new InvalidDataException($"unicode str outof stream, {count} > {Length} - {_Pos}");
        var units = new StringBuilder((int)count);
        for (uint i = 0; i < count; i++)
        {
            ushort unit = 0;
            Serial(ref unit);
            units.Append((char)unit);
        }

        val = units.ToString();
    }

    /// <summary>Reads or writes a byte count followed by the bytes. Reading allocates a new array.</summary>
    public void SerialArray(ref byte[] val)
    {
        int count = _InputStream ? 0 : val.Length;
        Serial(ref count);
        if (_InputStream)
            val = Next(count).ToArray();
        else
            val.CopyTo(Next(count));
    }

    /// <summary>Writes the total message length into the header.</summary>
    public void FixMsg()
    {
        BinaryPrimitives.WriteUInt32LittleEndian(buffer, Length + HeaderSize);
        written = Math.Max(written, HeaderSize);
    }

    public void WriteTo(Stream network)
    {
        FixMsg();
        network.Write(Message);
    }

    /// <summary>Reads a big-endian payload length and then the payload. This is not the format that <see cref="WriteTo"/> writes.</summary>
    public void ReadFrom(Stream network)
    {
        network.ReadAtLeast(Buffer.AsSpan(0, HeaderSize), HeaderSize, throwOnEndOfStream: false);
        int count = BinaryPrimitives.ReadInt32BigEndian(buffer);
        network.ReadAtLeast(buffer.AsSpan(HeaderSize, count), count, throwOnEndOfStream: false);
        _Pos = HeaderSize;
    }

    /// <summary>Switches from writing to reading the same bytes, or back.</summary>
    public virtual void Invert()
    {
        _Pos = _InputStream ? (int)BufferLengthR : HeaderSize;
        _InputStream = !_InputStream;
    }

    public virtual void Clear() => _Pos = HeaderSize;

    /// <summary>Sets the payload size and returns the backing array for the caller to fill after the header.</summary>
    public virtual byte[] BufferToFill(uint size)
    {
        _Pos = _DataSize = (int)size + HeaderSize;
        return Buffer;
    }

    protected void IncreaseBufferIfNecessary(uint len)
    {
        if (buffer.Length < _Pos + len)
            ResizeBuffer(len + 2 * (uint)buffer.Length);
    }

    /// <summary>Reallocates the buffer, keeping only the bytes before the position.</summary>
    protected void ResizeBuffer(uint size)
    {
        byte[] resized = new byte[size];
        buffer.AsSpan(0, _Pos).CopyTo(resized);
        (buffer, written) = (resized, _Pos);
    }

    /// <summary>Advances the position and returns the bytes to read or write.</summary>
    private protected virtual Span<byte> Next(int count) => Advance(count);

    private protected Span<byte> Advance(int count)
    {
        if (count < 0 || count > buffer.Length - (long)_Pos)
            throw new IndexOutOfRangeException($"{count} bytes at {_Pos} are outside of a stream of {buffer.Length}.");
        Span<byte> next = buffer.AsSpan(_Pos, count);
        _Pos += count;
        if (!_InputStream)
            written = Math.Max(written, _Pos);
        return next;
    }

    private protected void SerialText(ref string val, int count)
    {
        if (_InputStream)
            val = Encoding.UTF8.GetString(Next(count));
        else
            Encoding.UTF8.GetBytes(val, Next(count));
    }

    /// <summary>Copies a payload in after the header, growing the buffer if needed.</summary>
    private protected void Load(ReadOnlySpan<byte> data)
    {
        _DataSize = data.Length + HeaderSize;
        if (buffer.Length < _DataSize)
            (buffer, written) = (new byte[_DataSize], 0);
        data.CopyTo(buffer.AsSpan(HeaderSize));
        written = Math.Max(written, _DataSize);
    }

    /// <summary>Zeroes the part of the buffer that was written.</summary>
    private protected void ZeroBuffer()
    {
        buffer.AsSpan(0, written).Clear();
        written = 0;
    }

    private int SerialCount(Array values)
    {
        int count = values.Length;
        Serial(ref count);
        return count <= values.Length ? count : throw new InvalidDataException($"{count} values don't fit into an array of {values.Length}.");
    }
}
