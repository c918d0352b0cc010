using System.IO.Compression;
using System.Text;
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Engine.Web;

namespace Engine.Tests.Web;

public sealed class WebRequestTests
{
    [Fact]
    public void Files_are_read_by_path_also_while_the_main_thread_waits()
    {
        using var host = new HeadlessHost();
        string path = Folders.Streaming + "/odd %20 name.txt";
        File.WriteAllText(path, "here");
        foreach (string address in new[] { path, "file://" + path })
        {
            WebRequest there = WebRequest.Get(address).Send();
            Assert.True(there.Wait(Waiting.Timeout));
            Assert.Equal((200, "", "here"), (there.Status, there.Error, there.Reply!.Text));
            Assert.False(there.Task.IsCompleted);
            host.WaitUntil(() => there.Task.IsCompleted);
        }

        WebRequest missing = WebRequest.Get(path + "x").Send();
        Assert.True(missing.Wait(Waiting.Timeout));
        Assert.Equal((404, "HTTP 404 Not Found"), (missing.Status, missing.Error));
        Assert.Null(missing.Reply);
    }

    [Fact]
    public void Only_the_given_headers_and_the_clients_name_are_sent_and_only_GET_follows_redirects()
    {
        using var host = new HeadlessHost();
        using var server = new SmallServer(text => text.Contains(" /moved ") ? SmallServer.Reply("302 Found\r\nLocation: /there")
            : text.Contains(" /ring ") ? SmallServer.Reply("302 Found\r\nLocation: /ring")
            : SmallServer.Reply("200 OK\r\nX-Mark: yes\r\nContent-Type: text/plain; charset=gb2312", [0xC0, 0xC7]));
        WebRequest get = WebRequest.Get(server.Address + "/moved");
        get.SetHeader("sign", "a b;c=Ü");
        get.SetHeader("User-Agent", "game/1");
        WebRequest post = WebRequest.Post(server.Address + "/moved", "body"u8.ToArray(), "application/json;x=1");
        Assert.True(get.Send().Wait(Waiting.Timeout));
        Assert.True(post.Send().Wait(Waiting.Timeout));
        Assert.Equal((200, "", "狼", "yes"), (get.Status, get.Error, get.Reply!.Text, get.Reply.Header("x-mark")));
        Assert.Equal((302, "", 1f), (post.Status, post.Error, post.Progress));
        string hostLine = "Host: " + server.Address[7..];
        Assert.Equal($"GET /moved HTTP/1.1\r\n{hostLine}\r\nsign: a b;c=Ü\r\nUser-Agent: game/1\r\n\r\n", server.Requests[0]);
        Assert.Equal($"POST /moved HTTP/1.1\r\n{hostLine}\r\nUser-Agent: Quon\r\nContent-Type: application/json;x=1\r\nContent-Length: 4\r\n\r\nbody", server.Requests[2]);
        Assert.Throws<ArgumentException>(() => get.SetHeader("a", "b\r\nc: d"));
        WebRequest lost = WebRequest.Get(server.Address + "/ring").Send();
        Assert.True(lost.Wait(Waiting.Timeout));
        Assert.Equal((302, "HTTP 302 Found"), (lost.Status, lost.Error));
    }

    [Fact]
    public void A_form_keeps_its_order_and_quotes_names()
    {
        using var host = new HeadlessHost();
        using var server = new SmallServer(_ => SmallServer.Reply("200 OK"));
        var form = new WebForm();
        form.Add("first", "1 ü");
        form.Add("file", "abc"u8.ToArray(), "a \"b\".txt", "text/plain");
        Assert.True(WebRequest.Post(server.Address, form).Send().Wait(Waiting.Timeout));
        string request = server.Requests[0];
        string boundary = request.Split("boundary=")[1].Split("\r\n")[0];
        Assert.EndsWith($"\r\n\r\n--{boundary}\r\nContent-Disposition: form-data; name=\"first\"\r\n\r\n1 ü\r\n"
            + $"--{boundary}\r\nContent-Disposition: form-data; name=\"file\"; filename=\"a %22b%22.txt\"\r\n"
            + $"Content-Type: text/plain\r\n\r\nabc\r\n--{boundary}--\r\n", request);
    }

    [Fact]
    public void Each_kind_of_failure_sets_its_own_error()
    {
        using var host = new HeadlessHost();
        using var server = new SmallServer(text => text.Split(' ')[1] switch
        {
            "/missing" => SmallServer.Reply("404 Not Found", "no"u8.ToArray()),
            "/broken" => "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this"u8.ToArray(),
            _ => null,
        });
        string file = Folders.Temporary + "/sub/saved.txt";
        WebRequest missing = WebRequest.Get(server.Address + "/missing"), broken = WebRequest.Get(server.Address + "/broken"),
            slow = WebRequest.Get(server.Address + "/slow"), unreachable = WebRequest.Get("http://127.0.0.1:1/"),
            aborted = WebRequest.Get(server.Address + "/slow");
        missing.SaveTo = broken.SaveTo = file;
        slow.TimeoutSeconds = 1;
        foreach (WebRequest request in new[] { missing, broken, slow, unreachable, aborted })
            request.Send();
        Assert.False(aborted.Wait(0.01f));
        aborted.Dispose();
        Assert.True(missing.Wait(Waiting.Timeout) && broken.Wait(Waiting.Timeout) && slow.Wait(Waiting.Timeout) && unreachable.Wait(Waiting.Timeout));
        Assert.Equal((404, "HTTP 404 Not Found", "no"), (missing.Status, missing.Error, missing.Reply!.Text));
        Assert.StartsWith("The transfer was interrupted", broken.Error);
        Assert.Null(broken.Reply);
        Assert.Equal("Request timeout", slow.Error);
        Assert.Equal((0, "Cannot connect"), (unreachable.Status, unreachable.Error));
        Assert.False(aborted.IsDone);
        Assert.Empty(Directory.GetFiles(Folders.Temporary, "*", SearchOption.AllDirectories));
    }

    [Fact]
    public void Shutdown_aborts_downloads_and_leaves_no_file()
    {
        string folder = Directory.CreateTempSubdirectory("quon-web-").FullName;
        using var server = new SmallServer(_ => [.. "HTTP/1.1 200 OK\r\nContent-Length: 900000000\r\n\r\n"u8, .. new byte[50_000_000]]);
        using (var host = new HeadlessHost())
        {
            WebRequest download = WebRequest.Get(server.Address);
            download.SaveTo = folder + "/saved";
            download.Send();
            host.WaitUntil(() => download.Progress > 0);
        }

        Assert.Empty(Directory.GetFiles(folder));
        Directory.Delete(folder);
    }

    [Fact]
    public void A_gzip_reply_is_saved_decompressed_and_coroutines_can_yield_the_request()
    {
        using var host = new HeadlessHost();
        var packed = new MemoryStream();
        using (var zip = new GZipStream(packed, CompressionLevel.Fastest, leaveOpen: true))
            zip.Write("content"u8);
        using var server = new SmallServer(_ => SmallServer.Reply("200 OK\r\nContent-Encoding: gzip", packed.ToArray()));
        WebRequest request = WebRequest.Get(server.Address);
        request.SaveTo = Folders.Temporary + "/saved.txt";
        var seen = new List<string>();
        new SceneObject("loader").Add<Recorder>().StartRoutine(Load());
        host.WaitUntil(() => seen.Count > 0);
        Assert.Equal(["content"], seen);

        System.Collections.IEnumerator Load()
        {
            yield return request.Send();
            seen.Add(File.ReadAllText(request.SaveTo) + Encoding.UTF8.GetString(request.Reply!.Bytes));
        }
    }

    [Theory]
    [InlineData(4)]
    [InlineData(5000)]
    public void A_truncated_gzip_reply_fails_and_saves_nothing(int missingBytes)
    {
        using var host = new HeadlessHost();
        byte[] content = new byte[20_000];
        new Random(1).NextBytes(content);
        var packed = new MemoryStream();
        using (var zip = new GZipStream(packed, CompressionLevel.Fastest, leaveOpen: true))
            zip.Write(content);
        using var server = new SmallServer(_ => SmallServer.Reply("200 OK\r\nContent-Encoding: gzip", packed.ToArray()[..^missingBytes]));
        WebRequest request = WebRequest.Get(server.Address);
        request.SaveTo = Folders.Temporary + "/saved";
        request.Send();
        host.WaitUntil(() => request.IsDone);
        Assert.StartsWith("The transfer was interrupted", request.Error);
        Assert.Empty(Directory.GetFiles(Folders.Temporary));
    }

    [Fact]
    public void A_gzip_reply_without_a_length_is_read_until_the_connection_closes()
    {
        using var host = new HeadlessHost();
        byte[] content = new byte[20_000];
        new Random(1).NextBytes(content);
        var reply = new MemoryStream();
        reply.Write("HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nConnection: close\r\n\r\n"u8);
        using (var zip = new GZipStream(reply, CompressionLevel.Fastest))
            zip.Write(content);
        using var server = new SmallServer(_ => reply.ToArray());
        WebRequest request = WebRequest.Get(server.Address).Send();
        host.WaitUntil(() => request.IsDone);
        Assert.Equal(content, request.Reply!.Bytes);
    }

    [Theory]
    [InlineData("200 OK", "", false)]
    [InlineData("200 OK\r\nContent-Length: 0", "", true)]
    [InlineData("200 OK\r\nTransfer-Encoding: chunked", "0\r\n\r\n", true)]
    [InlineData("204 No Content", "", true)]
    [InlineData("304 Not Modified", "", true)]
    public void An_empty_gzip_reply_succeeds_only_when_the_server_declares_it_empty(string head, string body, bool succeeds)
    {
        using var host = new HeadlessHost();
        using var server = new SmallServer(_ => Encoding.ASCII.GetBytes($"HTTP/1.1 {head}\r\nContent-Encoding: gzip\r\nConnection: close\r\n\r\n{body}"));
        WebRequest request = WebRequest.Get(server.Address);
        request.SaveTo = Folders.Temporary + "/saved";
        request.Send();
        host.WaitUntil(() => request.IsDone);
        Assert.Equal((succeeds, succeeds), (request.Error.Length == 0, File.Exists(request.SaveTo)));
    }

    [Fact]
    public void Simulated_and_real_pings_report_their_time_or_failure()
    {
        using var host = new HeadlessHost();
        host.PingAnswer = name => name switch { "near" => 0, "far" => 50, "nowhere" => -1, _ => int.MaxValue };
        Ping near = Ping.Start("near"), far = Ping.Start("far"), nowhere = Ping.Start("nowhere"), never = Ping.Start("never");
        Assert.True(nowhere.IsDone);
        Assert.Equal(-1, nowhere.Milliseconds);
        Assert.False(far.IsDone);
        host.Step(0.06f);
        Assert.Equal((1, 50), (near.Milliseconds, far.Milliseconds));
        host.Step(1000);
        Assert.False(never.IsDone);

        host.PingAnswer = null;
        Ping self = Ping.Start("127.0.0.1"), unknown = Ping.Start("no such host");
        host.WaitUntil(() => self.IsDone && unknown.IsDone);
        Assert.True(self.Milliseconds >= 1);
        Assert.Equal(-1, unknown.Milliseconds);
    }

    [Fact]
    public void A_download_replaces_what_a_killed_process_left_of_it()
    {
        using var host = new HeadlessHost();
        using var server = new SmallServer(_ => SmallServer.Reply("200 OK", "new"u8.ToArray()));
        string target = Folders.Temporary + "/a";
        File.WriteAllText(target + ".part", "the old part");
        WebRequest[] requests = [WebRequest.Get(server.Address), WebRequest.Get(server.Address)];
        foreach (WebRequest request in requests)
        {
            request.SaveTo = target;
            request.Send();
        }

        Assert.All(requests, request => Assert.True(request.Wait(Waiting.Timeout)));
        Assert.All(requests, request => Assert.Equal("", request.Error));
        Assert.Equal([target], Directory.GetFiles(Folders.Temporary));
        Assert.Equal("new", File.ReadAllText(target));
    }

    [Theory]
    [InlineData("file", false)]
    [InlineData("plain", false)]
    [InlineData("packed", false)]
    [InlineData("packed", true)]
    public void A_body_longer_than_allowed_fails_the_request(string kind, bool isSaved)
    {
        const int allowed = 100_000;
        using var host = new HeadlessHost();
        string file = Directory.CreateDirectory(Folders.Temporary + "/source").FullName + "/file";
        byte[] body = new byte[allowed + 1];
        File.WriteAllBytes(file, body);
        var packed = new MemoryStream();
        using (var zip = new GZipStream(packed, CompressionLevel.Fastest, leaveOpen: true))
            zip.Write(body);
        using var server = new SmallServer(_ => kind == "packed"
            ? SmallServer.Reply("200 OK\r\nContent-Encoding: gzip", packed.ToArray())
            : SmallServer.Reply("200 OK", body));
        foreach (int limit in new[] { allowed, allowed + 1 })
        {
            WebRequest request = WebRequest.Get(kind == "file" ? file : server.Address);
            request.MaxBytes = limit;
            request.SaveTo = isSaved ? Folders.Temporary + "/saved" : null;
            Assert.True(request.Send().Wait(Waiting.Timeout));
            Assert.Equal(limit == allowed ? "The transfer was interrupted: The body is longer than 100000 bytes." : "", request.Error);
        }

        Assert.Equal(isSaved ? 1 : 0, Directory.GetFiles(Folders.Temporary).Length);
    }
}
