using System.Globalization;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Plugins.ORVKStageMailSDK;

internal partial class HttpWebClient
{
    /// <summary>The headers of all replies so far; a later value replaces an earlier one.</summary>
    public readonly Dictionary<string, string> mHttpHeaders = [];
    public string? mHttp_protocol_versionstring;

    /// <summary>Requests that timed out and whose replies are still to be dropped.</summary>
    private int lateReplies;
    private bool isAnswered;
    private Exception? invalidReply;

    public string? HttpMethod { get; set; }

    public string AbsolutePath { get; set; } = "/";

    public string ContentType { get; set; } = "application/x-www-form-urlencoded";

    public bool KeepAlive { get; set; }

    /// <summary>The body of the next POST; sending clears it.</summary>
    public byte[]? ContentData { get; set; }

    /// <summary>The body of the last reply.</summary>
    protected MemoryStream mStream { get; private set; } = new();

    public void WriteData(byte[]? datagram)
    {
        lock (gate)
        {
            if (ContentData != null)
                throw new ArgumentNullException(nameof(ContentData));
            ContentData = datagram is { Length: > 0 } ? datagram : throw new ArgumentNullException(nameof(datagram));
        }
    }

    /// <summary>Sends the request and blocks until the body of its reply is complete.</summary>
    /// <exception cref="TimeoutException">No reply came within <see cref="TimeOut"/>, or the server closed the connection without one.</exception>
    /// <exception cref="InvalidDataException">The reply is malformed or cut short, or its status is not 200.</exception>
    public Stream GetResponseStream()
    {
        lock (gate)
        {
            syncConnect();
            isAnswered = false;
            invalidReply = null;
            WaitForReply(syncSend());
            if (invalidReply != null)
                throw new InvalidDataException(invalidReply.Message, invalidReply);
            return isAnswered ? mStream : throw new TimeoutException("Received time out");
        }
    }

    public void syncConnect()
    {
        lock (gate)
        {
            if (Connected && connection!.IsReusable)
                return;
            if (connection != null)
                CloseKeepingContent();
            TcpClient client = NewTcpClient();
            try
            {
                client.Connect(ServerAddress, Port);
            }
            catch
            {
                client.Dispose();
                throw;
            }

            connection = new RawConnection(client);
            connection.BeginRead(HandleDatagramReceivedEx);
        }
    }

    /// <summary>Reads the status line. Throws unless it has three parts and the status 200.</summary>
    public void parseReponse(Stream inputStream)
    {
        string line = streamReadLine(inputStream);
        if (line.Split(' ') is [string protocol, string status, _])
        {
            mHttp_protocol_versionstring = protocol;
            if (int.Parse(status, CultureInfo.InvariantCulture) == 200)
                return;
        }

        throw new InvalidDataException("invalid http reponse line, exception Message:" + line);
    }

    /// <summary>Reads the header lines into <see cref="mHttpHeaders"/>.</summary>
    public void readHeaders(Stream inputStream) => ReadReplyHeaders(inputStream);

    /// <summary>Completes a read of request mode and starts the next one.</summary>
    protected virtual void HandleDatagramReceivedEx(IAsyncResult ar)
    {
        const string label = TAG + "::HandleDatagramReceivedEx err:";
        var source = (RawConnection)ar.AsyncState!;
        byte[] chunk = source.EndRead(ar);
        lock (gate)
        {
            if (source != connection)
                return;
            try
            {
                source.Replies.Append(chunk);
                TakeReplies(source, connectionEnded: chunk.Length == 0);
                if (chunk.Length > 0)
                {
                    source.BeginRead(HandleDatagramReceivedEx);
                    return;
                }
            }
            catch (Exception e)
            {
                StoreLog.Error(label + e);
                if (!isAnswered)
                    invalidReply = e;
            }

            // Also after an invalid reply: nothing tells where the next one would begin.
            StoreLog.Catch(label, CloseKeepingContent);
        }
    }

    private static string streamReadLine(Stream inputStream)
    {
        var line = new StringBuilder();
        for (int next = inputStream.ReadByte(); next != '\n'; next = inputStream.ReadByte())
        {
            if (next < 0)
                throw new EndOfStreamException("The reply ends inside the line: " + line);
            if (next != '\r')
                line.Append((char)next);
        }

        return line.ToString();
    }

    private bool MethodIs(string method) => method.Equals(HttpMethod, StringComparison.OrdinalIgnoreCase);

    private RawConnection syncSend()
    {
        RawConnection target = ConnectionOrThrow(NotConnected);
        byte[] body = MethodIs("POST") ? ContentData ?? [] : [];
        if (MethodIs("POST") && body.Length == 0)
            throw new ArgumentNullException("ContentData is Invaild");

        var request = new MemoryStream();
        writeRequest(request, body.Length);
        request.Write(body);
        request.Write("\r\n"u8);
        target.IsReusable = false;
        request.WriteTo(target.Stream);
        target.IsReusable = KeepAlive;
        ContentData = null;
        return target;
    }

    private void writeRequest(Stream outputStream, int contentLength) => outputStream.Write(Encoding.UTF8.GetBytes(
        $"{HttpMethod} {AbsolutePath} HTTP/1.1\r\n"
        + $"Content-Type: {ContentType}\r\n"
        + $"Content-Length: {contentLength}\r\n"
        + $"Host: {new IPEndPoint(ServerAddress, Port)}\r\n"
        + $"Connection: {(KeepAlive ? "Keep-Alive" : "close")}\r\n\r\n"));

    private void WaitForReply(RawConnection target)
    {
        long deadline = Environment.TickCount64 + timeout;
        while (!isAnswered && target == connection)
        {
            long left = timeout > 0 ? Math.Max(deadline - Environment.TickCount64, 0) : Timeout.Infinite;
            if (left == 0)
            {
                lateReplies++;
                return;
            }

            Monitor.Wait(gate, (int)left);
        }
    }

    private void TakeReplies(RawConnection source, bool connectionEnded)
    {
        ReplyBuffer replies = source.Replies;
        while (TakeReply(replies, connectionEnded) is { } body)
        {
            if ("close".Equals(replies.Headers!.GetValueOrDefault("Connection"), StringComparison.OrdinalIgnoreCase))
                source.IsReusable = false;
            replies.BeginNextReply();
            if (lateReplies > 0)
            {
                lateReplies--;
                continue;
            }

            mStream = new MemoryStream(body, writable: false);
            isAnswered = true;
            Monitor.PulseAll(gate);
        }

        if (connectionEnded && !replies.IsEmpty)
            throw new EndOfStreamException("The connection ended inside a reply.");
    }

    /// <summary>The body of the next reply; null while it is incomplete.</summary>
    private byte[]? TakeReply(ReplyBuffer replies, bool connectionEnded)
    {
        if (!replies.HasStatusLine && replies.TakeLine() is { } statusLine)
        {
            parseReponse(statusLine);
            replies.HasStatusLine = true;
        }

        if (replies is { HasStatusLine: true, Headers: null } && replies.TakeHeaderLines() is { } lines)
            replies.Headers = ReadReplyHeaders(lines);
        if (replies.Headers == null)
            return null;
        return MethodIs("HEAD") ? [] : replies.TakeBody(connectionEnded);
    }

    private Dictionary<string, string> ReadReplyHeaders(Stream input)
    {
        var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        while (streamReadLine(input) is { Length: > 0 } line)
        {
            if (line.Split(':', 2) is not [string name, string padded])
                throw new InvalidDataException("invalid http header line: " + line);
            string value = padded.TrimStart(' ');
            Console.WriteLine($"header: {name}:{value}");
            mHttpHeaders[name] = value;
            headers[name] = value;
        }

        return headers;
    }

    /// <summary>The owner may already have set the content of the next request.</summary>
    private void CloseKeepingContent()
    {
        byte[]? content = ContentData;
        Close();
        ContentData = content;
    }
}
