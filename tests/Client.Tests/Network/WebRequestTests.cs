using System.Text.Json.Nodes;
using Engine.Hosting;
using Engine.Scene;
using QUON.Common;
using Services;
using Services.Files;

namespace Client.Tests.Network;

public sealed class WebRequestTests
{
    private const int LongTimeout = 120_000;

    [Fact]
    public void A_request_calls_back_once_and_its_accessor_serves_the_next_one()
    {
        using var online = new Online();
        online.Services.Files.Files["a"] = "狼牙"u8.ToArray();
        var results = new List<string>();
        string url = online.Services.Address + FileService.PathOf("a");
        for (int i = 0; i < 3; i++)
        {
            Assert.True(HttpAccessorManager.Instance.StartRequestGet(url, (text, bytes, ok) => results.Add($"{text} {bytes!.Length} {ok}"), LongTimeout));
            Assert.False(HttpAccessorManager.Instance.StartRequestGet(url + "?x=1", null, LongTimeout));
            Assert.False(HttpAccessorManager.Instance.StartRequestGet("", null, LongTimeout));
            Assert.True(HttpAccessorManager.Instance.StartRequestGet("", null, LongTimeout, checkRepeated: false));
            online.Until(() => results.Count == i + 1);
            online.Host.Step();
        }

        Assert.Equal(["狼牙 6 True", "狼牙 6 True", "狼牙 6 True"], results);
        Assert.InRange(SceneObject.FindAll<HttpAccessor>(inactive: true).Length, 2, 3);
        Assert.Equal(3, online.Services.Files.Traffic.Calls.Count);
        Assert.Empty(online.WarningsAndErrors);
    }

    [Fact]
    public void A_failure_is_reported_after_one_retry()
    {
        using var online = new Online();
        var results = new List<string>();
        string url = online.Services.Address + FileService.PathOf("missing");
        var accessor = new SceneObject("Accessor").Add<HttpAccessor>();
        Assert.True(accessor.StartRequestGet(url, (text, bytes, ok) => results.Add($"{text} {bytes == null} {ok}"), LongTimeout, retryOnce: true));
        online.Until(() => accessor.HttpEnd);
        Assert.Equal(["[error] HTTP 404 Not Found True False"], results);
        Assert.Equal(results[0][..26], accessor.LastError);
        Assert.Equal(2, online.Services.Files.Traffic.Calls.Count);
        Assert.Equal([$"HTTP 404 Not Found -- {url}", $"HTTP 404 Not Found -- {url}"], online.WarningsAndErrors);

        // A timeout of 0 means one second, and a request without a callback is not retried.
        online.Services.Files.Traffic.Hold();
        accessor.StartRequestGet(url, null, 0, retryOnce: true);
        Assert.False(accessor.IsLoading(url[..^1]));
        online.Until(() => accessor.HttpEnd);
        Assert.Equal("", accessor.LastError);
        Assert.Equal($"Request timeout -- {url}", Assert.Single(online.WarningsAndErrors.Skip(2)));

        // A service that has moved hasn't taken a POST. One that answers 303 has.
        foreach (int status in (int[])[301, 303])
        {
            online.Services.Echo.Traffic.Status = status;
            accessor.StartRequestPost(online.Services.Address + EchoService.Path, (text, _, ok) => results.Add($"{text} {ok}"), LongTimeout);
            online.Until(() => accessor.HttpEnd);
        }

        Assert.Equal(["[error] HTTP 301 False", " True"], results.Skip(1));
    }

    [Fact]
    public void A_callback_may_start_the_next_request_on_the_same_accessor()
    {
        using var online = new Online();
        online.Services.Files.Files["a"] = online.Services.Files.Files["b"] = "text"u8.ToArray();
        var accessor = new SceneObject("Accessor").Add<HttpAccessor>();
        var results = new List<bool>();
        string first = online.Services.Address + FileService.PathOf("a");
        accessor.StartRequestGet(first, (_, _, ok) =>
        {
            results.Add(accessor.StartRequestGet(first, null, LongTimeout));
            results.Add(accessor.StartRequestGet(online.Services.Address + FileService.PathOf("b"), (_, _, again) => results.Add(again), LongTimeout));
        }, LongTimeout);
        online.Until(() => accessor.HttpEnd);
        Assert.Equal([false, true, true], results);
    }

    [Theory]
    [InlineData("a scene change")]
    [InlineData("a return to the login")]
    public void A_running_request_is_answered_after(string change)
    {
        using var online = new Online();
        SceneObject.Find("Launcher")!.KeepAcrossScenes();
        string url = online.Services.Address + FileService.PathOf("a");
        int answers = 0;
        // A new accessor belongs to the scene, a reused one to the pool.
        HttpAccessorManager.Instance.StartRequestGet(url, (_, _, _) => answers++, LongTimeout);
        online.Until(() => answers == 1);
        online.Host.Step();
        online.Services.Files.Traffic.Hold();
        for (int i = 0; i < 2; i++)
            HttpAccessorManager.Instance.StartRequestGet(url, (_, _, _) => answers++, LongTimeout, checkRepeated: false);

        if (change == "a scene change")
            online.LoadEmptyScene();
        else
            MgrBase.ClearAndReturnLogin();
        online.Host.Step();
        online.Services.Files.Traffic.Release();

        online.Until(() => answers == 3);
    }

    [Theory]
    [InlineData("request")]
    [InlineData("download")]
    [InlineData("image")]
    public void Tokens_in_urls_do_not_reach_the_log(string kind)
    {
        const string token = "abc123";
        using var run = new DownloadRun();
        string url = $"{run.Online.Services.Address}{FileService.PathOf("missing")}?token={token}";
        bool hasEnded = false;
        if (kind == "request")
        {
            HttpAccessorManager.Instance.StartRequestGet(url, (_, _, _) => hasEnded = true, LongTimeout);
        }
        else if (kind == "image")
        {
            NetImageDownloaderManager.instance.LoadTexture(url);
            run.Online.Until(() => run.Online.WarningsAndErrors.Any());
            hasEnded = true;
        }
        else
        {
            run.Manager.AddTaskData(url, run.SavePathOf("a"), "a", 0, null, checkHash: false, resume: false, (_, _) => hasEnded = true, null, putFirst: false);
            run.Manager.Ready();
            run.Manager.Start(run.Owner);
        }

        run.Online.Until(() => hasEnded);
        Assert.DoesNotContain(run.Online.Host.Entries, entry => entry.Text.Contains(token));
    }

    [Theory]
    [InlineData("""{"a":"狼"}""")]
    [InlineData("")]
    public void A_post_sends_its_json_body(string text)
    {
        using var online = new Online();
        JsonNode? echo = null;
        HttpAccessorManager.Instance.StartRequestPost(online.Services.Address + EchoService.Path,
            (reply, _, _) => echo = JsonNode.Parse(reply), LongTimeout, jsonData: text);
        online.Until(() => echo != null);
        Assert.Equal(("POST", "application/json", text), ((string)echo!["method"]!, (string)echo["headers"]!["Content-Type"]!, (string)echo["body"]!));
    }

    [Fact]
    public void The_cache_busting_query_is_constant_within_a_launch()
    {
        using var online = new Online();
        online.Host.UtcNow = new DateTime(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        int done = 0;
        for (int i = 0; i < 2; i++)
        {
            HttpAccessorManager.Instance.StartRequestGetEx(online.Services.Address + EchoService.Path, (_, _, _) => done++, LongTimeout);
            online.Until(() => done == i + 1);
            online.Host.Step(100);
        }

        string ticks = online.Host.UtcNow.AddSeconds(-200).ToLocalTime().Ticks.ToString()[..8];
        Assert.All(online.Services.Echo.Traffic.Calls, call => Assert.StartsWith(ticks, call.Query.Keys.Single()));
        Assert.Single(online.Services.Echo.Traffic.Calls.Select(call => call.Query.Keys.Single()).Distinct());
    }

    [Fact]
    public void HttpWebHelper_delivers_the_text_or_a_failure()
    {
        using var online = new Online();
        online.Services.Files.Files["a"] = [0xFF, 0xFE, .. System.Text.Encoding.Unicode.GetBytes("狼牙")];
        online.Services.Files.Files["empty"] = [];
        online.Services.Files.Files["error"] = "[error]"u8.ToArray();
        online.Services.Files.Files["cut"] = new byte[1000];
        online.Services.Files.Fault = name => name == "cut" ? new FileFault { CutAfter = 10 } : null;
        var results = new List<(string?, bool)>();
        foreach (string name in (string[])["a", "empty", "error", "cut", "missing"])
        {
            int before = results.Count;
            Assert.NotNull(HttpWebHelper.Create(online.Services.Address + FileService.PathOf(name), name == "a" ? "game.example" : null,
                (text, ok) => results.Add((text, ok))));
            online.Until(() => results.Count > before);
        }

        Assert.Equal([("狼牙", true), ("", true), (null, false), (null, false), (null, false)], results);
        Assert.Equal("game.example", online.Services.Files.Traffic.Calls[0].Headers.Host);
        Assert.Null(HttpWebHelper.Create("", null, (_, _) => { }));
        Assert.Null(HttpWebHelper.Create("http://a", null, null));
        Assert.Empty(online.WarningsAndErrors);

        HttpWebHelper.Create("no address", null, (text, ok) => results.Add((text, ok)));
        online.Until(() => results.Count == 6);
        Assert.Equal((null, false), results[5]);
        Assert.StartsWith("System.UriFormatException", Assert.Single(online.WarningsAndErrors));
    }

    [Theory]
    [InlineData("https://game.example:8080/a/b?c", "game.example")]
    [InlineData("http://[::1]:80/", "[::1]")]
    [InlineData("192.168.0.1", "192.168.0.1")]
    [InlineData("::1", "::1")]
    [InlineData("game.example", "game.example")]
    [InlineData("game", "")]
    [InlineData("ftp://game.example", "")]
    [InlineData("game.example/a", "")]
    [InlineData("http://", "")]
    [InlineData(null, "")]
    public void The_host_is_extracted_from_a_url(string? address, string host) => Assert.Equal(host, UrlUtils.ExtractBaseAddress(address));

    [Fact]
    public void The_first_domain_that_answers_is_kept()
    {
        string folder = Directory.CreateTempSubdirectory("quon-").FullName;
        var events = new List<string>();
        var pings = new List<string>();
        using (HeadlessHost host = Start())
        {
            PingDomainAsync.PingDomainList(["slow", "dead", "quick", "quick", "silent", ""]);
            Assert.True(PingDomainAsync.IfNeedWaitPing());
            host.Step(0.01f, frames: 100);
            Assert.Equal("quick", PingDomainAsync.GetBestDomain()!.DomainName);
            host.Step(1, frames: 40);
            Assert.False(PingDomainAsync.IfNeedWaitPing());
            Assert.Equal(["dead", "dead", "dead", "quick", "silent", "silent", "silent", "slow"], pings.Order());
            Assert.Equal(
                ["""LaunchPingFailed {"domain":"dead"}""", """LaunchPingSuccess {"domain":"quick","costTime":30}""",
                 """LaunchPingSuccess {"domain":"slow","costTime":300}""", """LaunchPingFailed {"domain":"silent"}"""],
                events);

            PingDomainAsync.PingDomainList(["slow"], 1);
            Assert.False(PingDomainAsync.IfNeedWaitPing());
            host.Step(1, frames: 3);
            Assert.Equal("quick", PingDomainAsync.GetBestDomain()!.DomainName);
        }

        using (Start())
            Assert.Equal(("quick", null), (PingDomainAsync.GetCacheBestDomain(), PingDomainAsync.GetBestDomain()));
        Directory.Delete(folder, recursive: true);

        HeadlessHost Start()
        {
            SDKBIBridge.SendEventAction = (name, text) => events.Add($"{name} {text}");
            return new HeadlessHost(new HostSettings { Persistent = folder })
            {
                PingAnswer = domain =>
                {
                    pings.Add(domain);
                    return domain switch { "slow" => 300, "quick" => 30, "dead" => -1, _ => int.MaxValue };
                },
            };
        }
    }
}
