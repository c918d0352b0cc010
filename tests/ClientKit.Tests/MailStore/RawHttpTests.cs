using System.Collections.Concurrent;
using System.Collections.Specialized;
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.Json.Nodes;
using System.Web;
using Plugins.ORVKStageMailSDK;
using Plugins.OrvkUtilSDK;
using Services;
using Services.Mail;

namespace ClientKit.Tests.MailStore;

public sealed class RawHttpTests : StoreFixture
{
    private const string EndOfGet = "\r\n\r\n\r\n";

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_real_server_understands_requests_in_a_row(bool keepAlive)
    {
        var server = new Uri(Kit.Services.Address);
        using var client = new HttpWebClient($"http://127.0.0.1:1{EchoService.Path}", server.Port) { KeepAlive = keepAlive };
        foreach (string body in (string[])["邮件", "", new string('x', 300_000)])
        {
            client.HttpMethod = body == "" ? "GET" : "POST";
            if (body != "")
                client.WriteData(Encoding.UTF8.GetBytes(body));
            Assert.Equal(body, (string?)JsonNode.Parse(client.GetResponseStream())!["body"]);
        }
    }

    [Fact]
    public void A_post_carries_its_bytes_unchanged_and_the_reply_may_come_in_pieces()
    {
        using var peer = new Peer();
        using var client = new HttpWebClient("127.0.0.1", peer.Port) { HttpMethod = "post" };
        Assert.Equal("ContentData is Invaild", Assert.Throws<ArgumentNullException>(client.GetResponseStream).ParamName);
        Assert.Equal("datagram", Assert.Throws<ArgumentNullException>(() => client.WriteData([])).ParamName);
        client.WriteData([0xFF, 0, 0xFE]);
        Assert.Equal("ContentData", Assert.Throws<ArgumentNullException>(() => client.WriteData([1])).ParamName);

        Func<string> reply = Request(client);
        peer.Accept();
        Assert.Equal("post / HTTP/1.1\r\nContent-Type: application/x-www-form-urlencoded\r\nContent-Length: 3\r\n"
            + $"Host: 127.0.0.1:{peer.Port}\r\nConnection: close\r\n\r\nÿ\0þ\r\n", peer.ReadUntil("þ\r\n"));
        foreach (char next in "HTTP/1.1 200 OK\r\nContent-Type:   text/plain\r\ncontent-length: 5\r\n\r\nhello")
            peer.Write(next.ToString());
        Assert.Equal(("hello", "text/plain", "HTTP/1.1"), (reply(), client.mHttpHeaders["Content-Type"], client.mHttp_protocol_versionstring));
    }

    [Theory]
    [InlineData("HTTP/1.1 200 OK\n\nuntil the end", "until the end")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n", "")]
    [InlineData("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n2;x\r\nab\r\n1\r\nc\r\n0\r\nTrailer: 1\r\n\r\n", "abc")]
    [InlineData("HTTP/1.1 404 NotFound\r\n", "failed: invalid http reponse line, exception Message:HTTP/1.1 404 NotFound")]
    [InlineData("HTTP/1.1 200\r\n", "failed: invalid http reponse line, exception Message:HTTP/1.1 200")]
    [InlineData("HTTP/1.1 200 OK\r\nno colon\r\n\r\n", "failed: invalid http header line: no colon")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf", "failed: The connection ended inside a reply.")]
    [InlineData("", "failed: Received time out")]
    public void A_reply_gives_its_body_or_fails_the_request(string sent, string expected)
    {
        using var peer = new Peer();
        using var client = new HttpWebClient("127.0.0.1", peer.Port) { HttpMethod = "GET" };
        Func<string> reply = Request(client);
        peer.Accept();
        peer.ReadUntil(EndOfGet);
        peer.Write(sent);
        peer.HangUp();
        Assert.Equal(expected, reply());
    }

    [Fact]
    public void The_late_reply_of_a_timed_out_request_is_dropped()
    {
        using var peer = new Peer();
        using var client = new HttpWebClient("127.0.0.1", peer.Port) { HttpMethod = "GET", KeepAlive = true, TimeOut = 1 };
        Assert.Throws<TimeoutException>(client.GetResponseStream);
        client.TimeOut = 0;
        Func<string> second = Request(client);
        peer.Accept();
        peer.ReadUntil(EndOfGet);
        peer.ReadUntil(EndOfGet);
        peer.Write("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nlateHTTP/1.1 200 OK\r\nContent-Length: 3\r\n\r\nown");
        Assert.Equal("own", second());
    }

    [Fact]
    public void Stream_mode_reconnects_until_its_owner_closes_it()
    {
        using var peer = new Peer();
        using var client = new HttpWebClient("127.0.0.1", peer.Port);
        var events = new ConcurrentQueue<string>();
        client.mServerConnected += (_, server) => events.Enqueue($"connected {server}");
        client.mServerDisconnected += (_, _) => events.Enqueue("disconnected");
        client.mDatagramReceived += (_, chunk) => events.Enqueue($"{chunk.Datagram.Length} bytes");
        client.mPlaintextReceived += (_, chunk) => events.Enqueue(chunk.Datagram);

        client.Connect();
        peer.Accept();
        peer.Write("a\u00C3");
        Host.WaitUntil(() => events.Count == 3);
        peer.Write("\u00A9");
        client.Send("ping");
        peer.ReadUntil("ping");
        peer.Accept();
        Host.WaitUntil(() => events.Count == 7);
        client.Close();
        Assert.Equal("", peer.ReadUntil("the end"));
        Assert.Throws<InvalidOperationException>(() => client.Send("too late"));

        string connected = $"connected 127.0.0.1:{peer.Port}";
        Assert.Equal([connected, "2 bytes", "a", "1 bytes", "é", "disconnected", connected, "disconnected", "disconnected"], events);
    }

    [Fact]
    public void Stream_mode_gives_up_after_its_retries()
    {
        // Bound but not listening: the port refuses connections and nobody else can take it.
        using var refusing = new Socket(SocketType.Stream, ProtocolType.Tcp);
        refusing.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        using var client = new HttpWebClient("127.0.0.1", ((IPEndPoint)refusing.LocalEndPoint!).Port) { RetryInterval = 0 };
        var failures = new ConcurrentQueue<Exception>();
        client.mServerExceptionOccurred += (_, failure) => failures.Enqueue(failure.Exception);

        client.Connect();
        Host.WaitUntil(() => Logged("Connect to server with retry 4 failed"));
        Assert.IsType<SocketException>(Assert.Single(failures));
    }

    [Fact]
    public void A_real_server_reads_a_multipart_upload_with_hostile_names()
    {
        byte[] bytes = [0, 13, 10, 45, 45, 255];
        NameValueCollection query = HttpUtility.ParseQueryString(SignInfo.ConvertUrlParams("quon", Kit.Services.Keys.ApiSecret, "42", 7));
        var upload = new HttpUpLoadFileClient();
        upload.SetBoundary("boundary");
        upload.SetQuerystring(query);
        upload.SetFieldValue("purpose", "邮件");
        upload.SetFieldValue("file", "a\"\r\nX: b.bin", "application/octet-stream", bytes);

        Assert.True(upload.Upload(Kit.Services.Address + AssetService.Path + "?replaced=1", out string reply));
        Upload received = Assert.Single(Kit.Services.Assets.Uploads);
        Assert.Equal(("a%22%0D%0AX: b.bin", "邮件"), (received.FileName, received.Fields["purpose"]));
        Assert.Equal(bytes, received.Bytes);
        Assert.Contains("url", reply);
    }

    [Fact]
    public void An_upload_that_gets_an_error_status_returns_false_with_the_reply()
    {
        using var peer = new Peer();
        var upload = new HttpUpLoadFileClient();
        upload.SetBoundary("b");
        Func<(bool, string)> result = Peer.Begin(() => (upload.Upload($"http://127.0.0.1:{peer.Port}/", out string text), text));
        peer.Accept();
        Assert.EndsWith("\r\n\r\n--b--\r\n", peer.ReadUntil("--\r\n"));
        peer.Write("HTTP/1.1 500 Error\r\n\r\ndisk full");
        peer.HangUp();
        Assert.Equal((false, "disk full"), result());
    }

    private static Func<string> Request(HttpWebClient client) => Peer.Begin(() =>
    {
        try
        {
            return new StreamReader(client.GetResponseStream()).ReadToEnd();
        }
        catch (Exception e) when (e is InvalidDataException or TimeoutException)
        {
            return "failed: " + e.Message;
        }
    });
}
