/*
 * Exercises HttpHelper against local HTTP services. Kit starts a service and a host, Post wraps
 * PostAsync with JSON content, and kit.Run drives the returned task to its text and code. Code 1
 * stands for an accepted answer and 0 for a failure. The tests share the static counter
 * CURR_HTTP_COUNT, so each post has to give its place back for the counts to hold.
 */
using Plugins.OrvkUtilSDK;
using Services;

namespace ClientKit.Tests.Util;

public sealed class HttpHelperTests
{
    private const string Path = "/v2/configuration/client/get?";

    [Fact]
    public void A_post_carries_its_headers_and_body_as_they_are()
    {
        using var kit = new Kit();
        var (text, code) = kit.Run(Post(kit.Services.Address + Path, "q=1", "{}"));
        Assert.Equal(1, code);
        // The 403 stands in the body of the answer. The code is still 1, so it tells how the
        // transfer went and not what the service decided.
        Assert.Contains("\"code\":403", text);
        Call call = Assert.Single(kit.Services.Configuration.Traffic.Calls);
        Assert.Equal(("application/json;charset=utf-8", "PC", "1", "{}"),
            ((string?)call.Headers.ContentType, (string?)call.Headers["Client-Platform"], (string?)call.Query["q"], call.Body));
    }

    [Fact]
    public void Fallback_urls_are_tried_until_one_succeeds()
    {
        using var kit = new Kit();
        using var second = LocalServices.Start();
        kit.Services.Configuration.Traffic.Status = 500;
        // The first address answers 500 and the second works, so the log must name the second as
        // the next one tried.
        string[] addresses = [kit.Services.Address + Path, second.Address + Path, "http://127.0.0.1:1/"];
        // The main address is no URL at all; code 1 therefore shows that the list replaces it.
        Assert.Equal(1, kit.Run(Post("never used", "", "{}", addresses)).code);
        Assert.Single(kit.Services.Configuration.Traffic.Calls);
        Assert.Single(second.Configuration.Traffic.Calls);
        Assert.Contains(kit.Host.Entries, entry => entry.Text.EndsWith("retry next url:" + addresses[1]));
    }

    [Fact]
    public void Failures_return_their_message_and_code_0()
    {
        using var kit = new Kit();
        kit.Services.Configuration.Traffic.Status = 204;
        Assert.Equal(("", 0), kit.Run(Post(kit.Services.Address + Path, "", "")));
        kit.Services.Configuration.Traffic.Status = 404;
        Assert.Equal(("HTTP 404 Not Found", 0), kit.Run(Post(kit.Services.Address + Path, "", "")));
        // A refused connection, an unusable address and a null body. All three posts start while
        // the array is built, before the first one is awaited.
        foreach (Task<(string text, int code)> post in (Task<(string, int)>[])
            [Post("http://127.0.0.1:1/", "", ""), Post("no address", "", ""), Post(kit.Services.Address + Path, "", null)])
        {
            var (text, code) = kit.Run(post);
            Assert.Equal(0, code);
            Assert.NotEmpty(text);
        }

        // Just the 204 and the 404 post reached the service, so the null body was never sent.
        Assert.Equal(2, kit.Services.Configuration.Traffic.Calls.Count);
        Assert.Equal(0, HttpHelper.CURR_HTTP_COUNT);
    }

    [Fact]
    public void Five_posts_go_out_at_once_and_the_sixth_waits()
    {
        using var kit = new Kit();
        Traffic traffic = kit.Services.Configuration.Traffic;
        traffic.Hold();
        Task<(string, int)>[] posts = [.. Enumerable.Range(0, 6).Select(i => Post(kit.Services.Address + Path, "i=" + i, "{}"))];
        kit.Host.WaitUntil(() => traffic.Calls.Count == 5);
        // Gives the sixth post time to go out wrongly before the counts are read.
        kit.Host.Step(0.2f, 3);
        Assert.Equal((5, 5), (HttpHelper.CURR_HTTP_COUNT, traffic.Calls.Count));
        traffic.Release();
        kit.Run(Task.WhenAll(posts));
        Assert.Equal((0, 6), (HttpHelper.CURR_HTTP_COUNT, traffic.Calls.Count));
    }

    [Fact]
    public void A_query_is_made_of_an_objects_fields()
    {
        // Covers a plain field, a name from JsonProperty with an escaped space, null as an empty
        // value, and a constant. The order is that of the declarations in Query.
        Assert.Equal("Number=1&other=a%20b&Missing=&Fixed=x", HttpHelper.BuildQuery(new Query(), false));
        Assert.Equal("", HttpHelper.BuildQuery(new object(), false));
    }

    private static Task<(string text, int code)> Post(string address, string query, string? body, string[]? addresses = null) =>
        HttpHelper.PostAsync(address, query, body, HttpHelper.ContentType.Json, addresses);

    private sealed class Query
    {
        public int Number = 1;
        [JsonProperty("other")] public string Text = "a b";
        public string? Missing;
        public const string Fixed = "x";
    }
}
