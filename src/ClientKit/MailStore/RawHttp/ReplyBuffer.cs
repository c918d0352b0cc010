using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Collects the bytes of a connection and cuts them into HTTP replies, however they were split on the way.</summary>
internal sealed class ReplyBuffer
{
    private readonly List<byte> received = [];
    private readonly MemoryStream chunkedBody = new();

    /// <summary>The headers of the reply that is being collected; null until they are complete.</summary>
    public Dictionary<string, string>? Headers { get; set; }

    public bool HasStatusLine { get; set; }

    public bool IsEmpty => received.Count == 0 && !HasStatusLine;

    private ReadOnlySpan<byte> Bytes => CollectionsMarshal.AsSpan(received);

    public void Append(byte[] chunk) => received.AddRange(chunk);

    /// <summary>The next line with its line break; null while it is incomplete.</summary>
    public Stream? TakeLine() => EndOfLine(0) is int end ? new MemoryStream(Take(end)) : null;

    /// <summary>The lines up to and including the next empty one; null while they are incomplete.</summary>
    public Stream? TakeHeaderLines() => EndOfHeaderLines(0) is int end ? new MemoryStream(Take(end)) : null;

    /// <summary>The body that <see cref="Headers"/> announce; null while it is incomplete. Without a length it lasts until the connection ends.</summary>
    public byte[]? TakeBody(bool connectionEnded)
    {
        if (Headers!.GetValueOrDefault("Transfer-Encoding", "").Contains("chunked", StringComparison.OrdinalIgnoreCase))
            return TakeChunkedBody();
        if (!Headers!.TryGetValue("Content-Length", out string? announced))
            return connectionEnded ? Take(received.Count) : null;
        int length = int.Parse(announced, NumberStyles.AllowTrailingWhite, CultureInfo.InvariantCulture);
        return received.Count >= length ? Take(length) : null;
    }

    public void BeginNextReply()
    {
        HasStatusLine = false;
        Headers = null;
        chunkedBody.SetLength(0);
    }

    private byte[]? TakeChunkedBody()
    {
        while (EndOfLine(0) is int start)
        {
            int size = checked((int)uint.Parse(Encoding.Latin1.GetString(Bytes[..start]).Split(';')[0], NumberStyles.HexNumber, CultureInfo.InvariantCulture));
            if (received.Count - start < size || (size == 0 ? EndOfHeaderLines(start) : EndOfLine(start + size)) is not int end)
                return null;
            chunkedBody.Write(Bytes.Slice(start, size));
            received.RemoveRange(0, end);
            if (size == 0)
                return chunkedBody.ToArray();
        }

        return null;
    }

    private int? EndOfLine(int start) => Bytes[start..].IndexOf((byte)'\n') is >= 0 and int offset ? start + offset + 1 : null;

    private int? EndOfHeaderLines(int start)
    {
        while (EndOfLine(start) is int end)
        {
            if (!Bytes[start..end].ContainsAnyExcept((byte)'\r', (byte)'\n'))
                return end;
            start = end;
        }

        return null;
    }

    private byte[] Take(int count)
    {
        byte[] bytes = Bytes[..count].ToArray();
        received.RemoveRange(0, count);
        return bytes;
    }
}
