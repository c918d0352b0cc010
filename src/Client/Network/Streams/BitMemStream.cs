using Engine.Application;
using ProtoBuf;

namespace QUONNetwork;

/// <summary>The stream for game messages. Each write also zeroes the following byte, so it needs one byte of spare capacity.</summary>
public class BitMemStream(bool inputStream) : MemStream(inputStream)
{
    public const int BYTE_BITS = 8;

    private const int WordBits = 32;

    /// <summary>Scratch space for serializing bodies, shared by all streams. Main thread only.</summary>
    public static readonly MemoryStream DataBox = new();

    public override void Serial(ref ulong val) => InternalSerial(ref val, 2 * WordBits);

    public void Serial(ref long val)
    {
        ulong raw = (ulong)val;
        Serial(ref raw);
        val = (long)raw;
    }

    public override void Serial(ref bool val) => SerialBit(ref val);

    public override void Serial(ref string val)
    {
        uint count = _InputStream ? 0 : (uint)System.Text.Encoding.UTF8.GetByteCount(val);
        Serial(ref count);
        if (_InputStream && count > (long)_DataSize - _Pos)
        {
            Log.Error($"Serial String: strLen {count} totalLen {Length} pos {_Pos}");
            throw new InvalidDataException("str out of strm");
        }

        SerialText(ref val, (int)count);
    }

    /// <summary>Raw bytes without a length prefix. Reading consumes the rest of the message.</summary>
    public override void Serial(MemoryStream val)
    {
        if (_InputStream)
            val.SetLength(Math.Max(0, (long)LengthR - LengthS));
        SerialMemoryStream(val);
        if (_InputStream)
            val.Position = 0;
    }

    /// <summary>Reads or writes <c>val.Length</c> raw bytes.</summary>
    public void SerialMemoryStream(MemoryStream val) => SerialBuffer(val.GetBuffer(), 0, (int)val.Length);

    /// <summary>Reads or writes the low <paramref name="nbits"/> bits, rounded down to whole bytes. Above 32 bits the high word comes first.</summary>
    public void InternalSerial(ref ulong value, uint nbits)
    {
        uint high = (uint)(value >> WordBits), low = (uint)value;
        if (nbits > WordBits)
            SerialWord(ref high, nbits - WordBits);
        SerialWord(ref low, Math.Min(nbits, WordBits));
        if (_InputStream && nbits > 0)
            value = nbits > WordBits ? (ulong)high << WordBits | low : low;
    }

    public void PrepareNextByte()
    {
        _Pos++;
        Advance(1)[0] = 0;
        _Pos--;
    }

    /// <summary>Copies bytes in after the header for reading, without moving the position.</summary>
    public void LoadBytes(byte[] buf, int start, int len) => Load(buf.AsSpan(start, len));

    public override void Invert()
    {
        base.Invert();
        if (!_InputStream)
            _Pos--;
    }

    /// <summary>Rewinds the stream and zeroes its buffer.</summary>
    public void Reset()
    {
        Clear();
        ZeroBuffer();
    }

    /// <summary>Deserializes the rest of the message. Null for an output stream, or after a logged error.</summary>
    public T? ReadPB<T>()
    {
        if (!_InputStream)
            return default;
        try
        {
            DataBox.SetLength(0);
            Serial(DataBox);
            return Serializer.Deserialize<T>(DataBox);
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return default;
        }
    }

    /// <summary>Appends a serialized message. False for an input stream, or after a logged error.</summary>
    public bool WirtePB<T>(T pb)
    {
        if (_InputStream)
            return false;
        try
        {
            DataBox.SetLength(0);
            Serializer.Serialize(DataBox, pb);
            Serial(DataBox);
            return true;
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return false;
        }
    }

    private protected override Span<byte> Next(int count)
    {
        if (_InputStream || count <= 0)
            return Advance(count);
        Span<byte> next = Advance(count + 1);
        next[count] = 0;
        _Pos--;
        return next[..count];
    }

    private void SerialWord(ref uint value, uint nbits)
    {
        if (nbits is 0 or > WordBits)
            return;
        int count = (int)nbits / BYTE_BITS;
        Span<byte> next = Next(count);
        uint read = 0;
        for (int i = 0; i < count; i++)
        {
            if (_InputStream)
                read |= (uint)next[i] << (i * BYTE_BITS);
            else
                next[i] = (byte)(value >> (i * BYTE_BITS));
        }

        if (_InputStream)
            value = read;
    }
}
