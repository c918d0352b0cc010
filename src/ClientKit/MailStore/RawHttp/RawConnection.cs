using System.Net.Sockets;
using System.Text;

namespace Plugins.ORVKStageMailSDK;

/// <summary>One open connection of <see cref="HttpWebClient"/> with its receive buffer. It is the state of every read that is started on it.</summary>
internal sealed class RawConnection(TcpClient client)
{
    private readonly byte[] buffer = new byte[client.ReceiveBufferSize];
    private Decoder? decoder;

    public TcpClient Client => client;

    public NetworkStream Stream { get; } = client.GetStream();

    public ReplyBuffer Replies { get; } = new();

    /// <summary>False once either side has announced "Connection: close".</summary>
    public bool IsReusable { get; set; } = true;

    public void BeginRead(AsyncCallback step) => Stream.BeginRead(buffer, 0, buffer.Length, read =>
    {
        // The step starts the next read, so running it inline would recurse for as long as data keeps coming.
        if (read.CompletedSynchronously)
            ThreadPool.QueueUserWorkItem(_ => step(read));
        else
            step(read);
    }, this);

    /// <summary>A copy of the bytes that were read; empty when the connection has ended, whether in order or not.</summary>
    public byte[] EndRead(IAsyncResult read)
    {
        try
        {
            return buffer[..Stream.EndRead(read)];
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
            return [];
        }
    }

    /// <summary>The text of a chunk. A character that is split between two chunks comes with the second.</summary>
    public string Decode(byte[] chunk, Encoding encoding)
    {
        decoder ??= encoding.GetDecoder();
        var text = new char[decoder.GetCharCount(chunk, flush: false)];
        return new string(text, 0, decoder.GetChars(chunk, text, flush: false));
    }
}
