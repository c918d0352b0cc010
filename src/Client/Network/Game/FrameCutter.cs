using System.Buffers.Binary;

namespace QUONNetwork;

/// <summary>Cuts what arrives into messages: four bytes with the length of the whole, then the rest.</summary>
internal sealed class FrameCutter
{
    private const int HeadSize = 4;

    private byte[] buffer = new byte[ThreadReviceNet.BUF_SIZE];
    private int start;
    private int end;

    /// <summary>How many bytes the message under way still needs. 0 or less: its length leaves none to come.</summary>
    public int Missing
    {
        get
        {
            int here = end - start;
            if (here < HeadSize)
                return HeadSize - here;
            int length = Length;
            return length <= HeadSize ? Math.Max(length, 0) - HeadSize : length - here;
        }
    }

    /// <summary>Whether a whole message is here.</summary>
    public bool HasMessage => end - start >= HeadSize && Length > HeadSize && Length <= end - start;

    /// <summary>Whether more is here than the head of the message under way.</summary>
    public bool HasMore => end - start > HeadSize;

    private int Length => BinaryPrimitives.ReadInt32LittleEndian(buffer.AsSpan(start));

    /// <summary>Where the next bytes belong. The buffer grows with what has really come, whatever length was announced.</summary>
    public Span<byte> Room()
    {
        if (start > 0)
        {
            buffer.AsSpan(start, end - start).CopyTo(buffer);
            (start, end) = (0, end - start);
        }

        if (end == buffer.Length)
            Array.Resize(ref buffer, 2 * end);
        return buffer.AsSpan(end);
    }

    public void Add(int count) => end += count;

    /// <summary>Takes the message out, without its length.</summary>
    public void Take(BitMemStream into)
    {
        into.LoadBytes(buffer, start + HeadSize, Length - HeadSize);
        start += Length;
    }
}
