namespace ClientKit;

/// <summary>Buffers reads from a connection. A websocket reads each frame in several small pieces, which would otherwise cost a system call each.</summary>
internal sealed class ReadAheadStream(Stream connection) : Stream
{
    private readonly byte[] ahead = new byte[1 << 16];
    private int next, end;

    public override bool CanRead => true;
    public override bool CanWrite => true;
    public override bool CanSeek => false;
    public override long Length => throw new NotSupportedException();
    public override long Position { get => throw new NotSupportedException(); set => throw new NotSupportedException(); }

    public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default) =>
        next < end ? new(CopyBuffered(buffer.Span)) : Fill(buffer, cancellationToken);

    public override int Read(byte[] buffer, int offset, int count)
    {
        if (next == end)
            (next, end) = (0, connection.Read(ahead));
        return CopyBuffered(buffer.AsSpan(offset, count));
    }

    public override ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default) =>
        connection.WriteAsync(buffer, cancellationToken);

    public override void Write(byte[] buffer, int offset, int count) => connection.Write(buffer, offset, count);

    public override Task FlushAsync(CancellationToken cancellationToken) => connection.FlushAsync(cancellationToken);

    public override void Flush() => connection.Flush();

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

    public override void SetLength(long value) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        if (disposing)
            connection.Dispose();
        base.Dispose(disposing);
    }

    private async ValueTask<int> Fill(Memory<byte> buffer, CancellationToken cancellationToken)
    {
        (next, end) = (0, await connection.ReadAsync(ahead, cancellationToken).ConfigureAwait(false));
        return CopyBuffered(buffer.Span);
    }

    private int CopyBuffered(Span<byte> buffer)
    {
        int count = Math.Min(buffer.Length, end - next);
        ahead.AsSpan(next, count).CopyTo(buffer);
        next += count;
        return count;
    }
}
