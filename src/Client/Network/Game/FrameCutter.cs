using System.Buffers.Binary;

namespace QUONNetwork;

/// <summary>Splits the received bytes into messages. Each begins with a four-byte little-endian length that includes itself.</summary>
internal sealed class FrameCutter
{
    private const int HeadSize = 4;

    private byte[] buffer = new byte[ThreadReviceNet.BUF_SIZE];
    private int start;
    private int end;

    /// <summary>The bytes that the incomplete message still needs: 0 for a length of 4, negative for an invalid length below that.</summary>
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

    /// <summary>Whether a complete message is buffered.</summary>
    public bool HasMessage => end - start >= HeadSize && Length > HeadSize && Length <= end - start;

    /// <summary>Whether any bytes follow the current length prefix.</summary>
    public bool HasMore => end - start > HeadSize;

    private int Length => BinaryPrimitives.ReadInt32LittleEndian(buffer.AsSpan(start));

    /// <summary>The space to receive into. The buffer grows with the bytes received, never with the length that the peer announces.</summary>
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

    /// <summary>Moves the next message, without its length prefix, into a stream.</summary>
    public void Take(BitMemStream into)
    {
        into.LoadBytes(buffer, start + HeadSize, Length - HeadSize);
        start += Length;
    }
}
