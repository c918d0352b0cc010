using Engine.Application;
using ProtoBuf;

namespace QUONNetwork;

/// <summary>The stream in which messages of the game connection are built and read. Each write also makes the byte behind it zero, and so needs room for one more.</summary>
public class BitMemStream(bool inputStream) : MemStream(inputStream)
{
    public const int BYTE_BITS = 8;

    private const int WordBits = 32;

    /// <summary>Holds the body while it is encoded or decoded. Shared by all streams; for the main thread only.</summary>
    public static readonly MemoryStream DataBox = new();

    public override void Serial(ref ulong val) => InternalSerial(ref val, 2 * WordBits);

    public void Serial(ref long val)
    {
        ulong same = (ulong)val;
        Serial(ref same);
        val = (long)same;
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

    /// <summary>Raw bytes without a count. Reading takes all that is left.</summary>
    public override void Serial(MemoryStream val)
    {
        if (_InputStream)
            val.SetLength(Math.Max(0, (long)LengthR - LengthS));
        SerialMemoryStream(val);
        if (_InputStream)
            val.Position = 0;
    }

    /// <summary>As many raw bytes as the other stream is long.</summary>
    public void SerialMemoryStream(MemoryStream val) => SerialBuffer(val.GetBuffer(), 0, (int)val.Length);

    /// <summary>The whole bytes of a value's lowest bits. Above 32, those of the high word come first.</summary>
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
        Take(1)[0] = 0;
        _Pos--;
    }

    /// <summary>Puts bytes behind the head, to be read. The position stays.</summary>
    public void LoadBytes(byte[] buf, int start, int len) => Load(buf.AsSpan(start, len));

    public override void Invert()
    {
        base.Invert();
        if (!_InputStream)
            _Pos--;
    }

    /// <summary>Back to the start, with nothing but zeros.</summary>
    public void Reset()
    {
        Clear();
        Wipe();
    }

    /// <summary>Decodes the rest of the data; null when that fails.</summary>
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

    /// <summary>Appends an encoded message; false when that fails.</summary>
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
            return Take(count);
        Span<byte> next = Take(count + 1);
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
