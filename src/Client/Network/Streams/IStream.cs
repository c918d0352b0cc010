namespace QUONNetwork;

/// <summary>A two-way serializer: the same Serial calls read or write a record, depending on <see cref="IsReading"/>.</summary>
public abstract class IStream
{
    /// <summary>The number of streams created so far.</summary>
    public static int _AllocateCount;

    protected bool _InputStream;

    protected IStream(bool inputStream)
    {
        _InputStream = inputStream;
        Interlocked.Increment(ref _AllocateCount);
    }

    public bool IsReading => _InputStream;

    /// <summary>Switches between reading and writing without moving the position.</summary>
    public void SetInOut(bool inputStream) => _InputStream = inputStream;

    public abstract void Serial(ref int val);
    public abstract void Serial(ref uint val);
    public abstract void Serial(ref short val);
    public abstract void Serial(ref ushort val);
    public abstract void Serial(ref byte val);
    public abstract void Serial(ref bool val);
    public abstract void Serial(ref float val);
    public abstract void Serial(ref double val);
    public abstract void Serial(ref ulong val);
    public abstract void Serial(ref string val);
    public abstract void Serial(MemoryStream val);
    public virtual void SerialCont(int[] val) { }
    public virtual void SerialCont(uint[] val) { }
    public virtual void SerialCont(bool[] val) { }
    public abstract void SerialBuffer(byte[] buf, int start, int len);

    /// <summary>Reads or writes a length followed by that many bytes.</summary>
    public virtual void SerialBufferWithSize(byte[] buf, int start, ref uint len)
    {
        Serial(ref len);
        SerialBuffer(buf, start, checked((int)len));
    }

    public abstract void SerialBit(ref bool val);
    public virtual void SerialMemStream(MemStream val) { }
    public virtual void SerialUnicodeString(ref string val) { }
}
