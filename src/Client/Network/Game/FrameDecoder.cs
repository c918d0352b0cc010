using System.Buffers.Binary;

namespace QUONNetwork;

/// <summary>Splits the received bytes into messages. Each begins with a four-byte little-endian length that includes itself.</summary>
internal sealed class FrameDecoder
{
    private const int HeaderSize = 4;

    private byte[] buffer = new byte[ThreadReviceNet.BUF_SIZE];
    private int start;
    private int end;

    /// <summary>The bytes that the incomplete message still needs: 0 for a length of 4, negative for an invalid length below that.</summary>
    public int MissingBytes
    {
        get
        {
            int buffered = end - start;
            if (buffered < HeaderSize)
                return HeaderSize - buffered;
            int length = Length;
            return length <= HeaderSize ? Math.Max(length, 0) - HeaderSize : length - buffered;
        }
    }

    /// <summary>Whether a complete message is buffered.</summary>
    public bool HasMessage => end - start >= HeaderSize && Length > HeaderSize && Length <= end - start;

    /// <summary>Whether any bytes follow the current length prefix.</summary>
    public bool HasPayload => end - start > HeaderSize;

    private int Length => BinaryPrimitives.ReadInt32LittleEndian(buffer.AsSpan(start));

    /// <summary>The space to receive into. The buffer grows with the bytes received, never with the length that the peer announces.</summary>
    public Span<byte> GetFreeSpace()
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

    public void Advance(int count) => end += count;

    /// <summary>Moves the next message, without its length prefix, into a stream.</summary>
    public void ReadMessage(BitMemStream into)
    {
        into.LoadBytes(buffer, start + HeaderSize, Length - HeaderSize);
        start += Length;
    }
}
