using System.Text;
using System.Text.Json.Nodes;
using Plugins.ORVKStageMailSDK;
using Services;
using Services.Mail;
using HttpClient = Plugins.ORVKStageMailSDK.HttpClient;

namespace ClientKit.Tests.MailStore;

public sealed class HttpClientTests : StoreFixture
{
    private const string Command = "get-mail-time";

    private readonly HttpClient http;

    public HttpClientTests()
    {
        OpenStore();
        http = Store.mHttpClient!;
    }

    private static Dictionary<string, object?> Request => Store.Request(Command, new Dictionary<string, object?> { ["timeBeforeNow"] = 0 });

    private Traffic Contents => Kit.Services.MailContents.Traffic;

    [Fact]
    public void A_command_is_one_signed_JSON_body_without_a_query()
    {
        Assert.Equal("succ", http.initMailTime(Request, 0)!.retCode);
        Call call = Assert.Single(Requests(Command));
        JsonObject body = LastBody(Command).AsObject();
        Assert.Equal(["appId", "timestamp", "sign", "serverId", "roleId", "cmd", "type", "mark", "param"], body.Select(member => member.Key));
        Assert.Equal((7, "42", "mail", Store.mRandomMark), ((int)body["serverId"]!, (string?)body["roleId"], (string?)body["type"], (string?)body["mark"]));
        Assert.Equal((0, "Quon", "application/json", "gzip"),
            (call.Query.Count, call.Headers.UserAgent.ToString(), call.Headers.ContentType.ToString(), call.Headers.AcceptEncoding.ToString()));
        Assert.Equal("a=x%20y&b=1&b=2&c=null",
            HttpClient.BuildQuery(new() { ["a"] = "x y", ["b"] = new List<string> { "1", "2" }, [""] = "z", ["c"] = null }, bIsV1Command: false));
    }

    [Theory]
    [InlineData(204, 0, 0, 5, "HttpClient::initMailTime Failed StatusCode:NoContent")]
    [InlineData(500, 0, -1, 6, "HttpClient::initMailTime err:")]
    [InlineData(null, 1, 0, 5, "Found truncated data")]
    [InlineData(null, 8, 0, 5, "Found truncated data")]
    [InlineData(null, 30, 3, 2, "Found truncated data")]
    public void A_failed_attempt_is_repeated_up_to_the_bound(int? status, int missingBytes, int times, int attempts, string line)
    {
        Service.Traffic[Command].Status = status;
        Service.MissingGzipBytes = missingBytes;
        Assert.Null(http.initMailTime(Request, times));
        Assert.Equal((attempts, attempts), (Requests(Command).Count, TimesLogged(line)));
    }

    [Fact]
    public void An_unlimited_call_pauses_after_five_attempts_and_closing_ends_the_pause()
    {
        http.RetryPause = TimeSpan.FromHours(1);
        Service.Traffic[Command].Cut = true;
        Func<string?> result = Peer.Begin(() => http.webRequestSync(Request, -1));
        Host.WaitUntil(() => TimesLogged("HttpClient::webRequestSync--RequestParam:") == 5);

        http.Close();
        Assert.Null(result());
        Assert.Null(http.initMailList(Request, 0));
        Assert.Equal(5, Requests(Command).Count);
    }

    [Theory]
    [InlineData("")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhalf")]
    [InlineData("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n9\r\nhalf")]
    public void Closing_aborts_a_reply_that_has_stalled(string sent)
    {
        using var peer = new Peer();
        ConfigManager.getConfig().serverApiUrl = $"http://127.0.0.1:{peer.Port}";
        Func<string?> result = Peer.Begin(() => http.webRequestSync(Request, -1));
        peer.Accept();
        peer.ReadUntil("}}");
        peer.Write(sent);

        http.Close();
        Assert.Null(result());
    }

    [Fact]
    public void The_content_encoding_is_matched_in_any_case()
    {
        using var peer = new Peer();
        ConfigManager.getConfig().serverApiUrl = $"http://127.0.0.1:{peer.Port}";
        Func<string?> result = Peer.Begin(() => http.webRequestSync([], 4));
        peer.Accept();
        Assert.StartsWith("POST /mail-service-client/ HTTP/1.1", peer.ReadUntil("{}"));
        string packed = Encoding.Latin1.GetString(Convert.FromBase64String(GzipUtils.gzip("邮件")));
        peer.Write($"HTTP/1.1 200 OK\r\nContent-Encoding: X-GZIP\r\nContent-Length: {packed.Length}\r\n\r\n{packed}");
        Assert.Equal("邮件", result());
    }

    [Theory]
    [InlineData(null, true, 1)]
    [InlineData("""{"message":"Success"}""", false, 1)]
    [InlineData("[]", false, 1)]
    [InlineData("", false, 1)]
    [InlineData("no JSON", false, 5)]
    public void An_event_log_post_is_repeated_only_after_an_exception(string? reply, bool accepted, int attempts)
    {
        Kit.Services.EventLog.Traffic.Answer = reply;
        Assert.Equal(accepted, http.HandleMessageDot(new DotLogFormat { mLogTag = "tag", mLogInfo = "line" }, 0));

        JsonNode[] posts = [.. Kit.Services.EventLog.Traffic.Calls.Select(call => JsonNode.Parse(call.Body)!)];
        Assert.Equal(Enumerable.Range(1, attempts), posts.Select(post => (int)post["logdotIndex"]!));
        Assert.Equal("""{"mLogTag":"tag","mLogIndex":1,"mLogInfo":"line"}""", posts[0]["param"]!.ToJsonString());
        Assert.Equal(("7", "42", "pc"), ((string?)posts[0]["serverId"], (string?)posts[0]["userId"], (string?)posts[0]["pf"]));
    }

    [Fact]
    public void The_log_sends_its_events_through_the_store_and_a_destroy_aborts_a_held_one()
    {
        ConfigManager.getConfig().biTrackSwitch = 1;
        Kit.Services.EventLog.Traffic.Hold();
        ORVKMailSDKLog.LogError("an event");
        ORVKMailSDKLog.LogDotStart();
        Host.WaitUntil(() => Kit.Services.EventLog.Traffic.Calls.Count > 0);

        Sdk.destroyMailSDK();
        Assert.Contains("an event", Assert.Single(Kit.Services.EventLog.Traffic.Calls).Body);
        Assert.Contains(Errors, line => line.Contains("HandleMessageDot err:"));
    }

    [Theory]
    [InlineData(10, 0, null)]
    [InlineData(11, 2, "thisBegin:10 thisEnd:10")]
    [InlineData(201, 14, "thisBegin:195 thisEnd:200")]
    public void Contents_that_the_service_leaves_out_are_downloaded_in_ranges(int count, int ranges, string? lastRange)
    {
        // One is empty, one comes gzipped, one needs escaping and one is unknown.
        Dictionary<string, string> expected = Mailbox.Fill(count, (mail, i) => mail with
        {
            ContentId = i == 3 ? "c?#%" : $"c{i}",
            Content = i switch { 1 => "", 2 => new('x', 5000), _ => mail.Content },
        }).ToDictionary(mail => mail.ContentId, mail => mail.Content);
        List<string> ids = [.. expected.Keys, "unknown", "c2"];
        expected.Remove("c1");
        Service.OmitContent = id => id != "c0";

        for (int fetch = 1; fetch <= 2; fetch++)
        {
            Assert.Equal(expected, http.getMailsContentSync(ids)!.data);
            Assert.Equal((count * fetch, ranges * fetch), (Contents.Calls.Count, TimesLogged("thisBegin:")));
        }

        Assert.True(lastRange == null || Logged(lastRange));
        Assert.True(Logged("""未获取到正文的正文id:["c1","unknown"]"""));
    }

    [Theory]
    [InlineData(0, "succ", 1)]
    [InlineData(1, "", 0)]
    public void The_content_network_stands_in_for_the_service_unless_it_is_switched_off(int cdnContent, string retCode, int contents)
    {
        Mailbox.Add(new MailRecord { ContentId = "c", Content = "text" });
        Service.Traffic["get-mail-content"].Answer = MailService.Refusal;
        ConfigManager.getConfig().cdnContent = cdnContent;
        MailResultContent result = http.getMailsContentSync(["c"])!;
        Assert.Equal((retCode, contents), (result.retCode, result.data!.Count));
    }

    [Fact]
    public void Closing_aborts_parallel_downloads()
    {
        Contents.Hold();
        List<string> ids = [.. Enumerable.Range(0, 11).Select(i => $"c{i}")];
        Func<MailResultContent?>[] fetches = [.. Enumerable.Range(0, 2).Select(_ => Peer.Begin(() => http.getMailsContentSync(ids)))];
        Host.WaitUntil(() => Contents.Calls.Count == 4);

        http.Close();
        Assert.All(fetches, fetch => Assert.Empty(fetch()!.data!));
        Assert.Equal(4, Contents.Calls.Count);
    }
}
