namespace QUONNetwork;

/// <summary>Turns values into bytes and back. The same calls write a record or read it, as the stream's direction says.</summary>
public abstract class IStream
{
    /// <summary>How many streams were made.</summary>
    public static int _AllocateCount;

    protected bool _InputStream;

    protected IStream(bool inputStream)
    {
        _InputStream = inputStream;
        Interlocked.Increment(ref _AllocateCount);
    }

    public bool IsReading => _InputStream;

    /// <summary>Changes the direction; the position stays.</summary>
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

    /// <summary>The length, then so many bytes.</summary>
    public virtual void SerialBufferWithSize(byte[] buf, int start, ref uint len)
    {
        Serial(ref len);
        SerialBuffer(buf, start, checked((int)len));
    }

    public abstract void SerialBit(ref bool val);
    public virtual void SerialMemStream(MemStream val) { }
    public virtual void SerialUnicodeString(ref string val) { }
}
