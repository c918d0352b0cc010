using System.Text;
using Engine.Application;
using Engine.Hosting;
using Engine.Tests.Web;
using KXSDK.Common;

namespace Client.Tests.Platform;

public sealed class AccountServiceTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private string head = "200 OK", body = "";

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData("200 OK", """{"code":0,"message":"ok","data":{"token":"s3cret"}}""", "0 ok s3cret")]
    [InlineData("200 OK", """{"code":"11001","message":"m","data":"text"}""", "11001 m ")]
    [InlineData("200 OK", """{"code":{}}""", "10005 Net error ")]
    [InlineData("200 OK", "[1]", "10000 Net error ")]
    [InlineData("500 Broken", """{"code":0}""", "10000 Net error ")]
    public void A_post_returns_the_service_s_result_and_masks_secrets_in_the_log(string head, string body, string expected)
    {
        (this.head, this.body) = (head, body);
        using var server = new SmallServer(Answer);
        KXDataResult? result = null;
        KXNetwork.Instance.Post(server.Address + "/a", new() { ["password"] = "s3cret" }, new() { ["X-Game"] = 7 }, reply => result = reply);
        host.WaitUntil(() => result != null);
        Assert.Equal(expected, $"{result!.Code} {result.Message} {result.Data?["token"]}");
        string request = Assert.Single(server.Requests);
        Assert.StartsWith("POST /a ", request);
        Assert.Contains("X-Game: 7\r\n", request);
        Assert.EndsWith("""{"password":"s3cret"}""", request);
        Assert.Contains(host.Entries, entry => entry.Text == "\n请求参数: {\"password\":\"***\"}");
        Assert.DoesNotContain(host.Entries, entry => entry.Text.Contains("s3cret"));
    }

    [Theory]
    [InlineData("plain", "0 Success", true)]
    [InlineData("""{"code":0,"message":"ok"}""", "0 ok", true)]
    [InlineData("""{"code":5,"message":"no"}""", "5 no", false)]
    [InlineData("", "10005 Unknown error", false)]
    public void A_download_is_saved_unless_the_response_is_an_error(string body, string expected, bool isKept)
    {
        this.body = body;
        using var server = new SmallServer(Answer);
        string path = Folders.Persistent + "/new/file";
        KXResult? result = null;
        KXNetwork.Instance.Download(server.Address, path, reply => result = reply);
        host.WaitUntil(() => result != null);
        Assert.Equal(expected, $"{result!.Code} {result.Message}");
        Assert.Equal(isKept, File.Exists(path) && File.ReadAllText(path) == body);
    }

    [Fact]
    public void A_post_fails_immediately_while_offline()
    {
        host.Reachability = Reachability.None;
        KXDataResult? result = null;
        KXNetwork.Instance.Post("http://127.0.0.1:1", [], reply => result = reply);
        Assert.Equal((KXCode.NET_Error, "Net error"), (result!.Code, result.Message));
    }

    [Fact]
    public void Reachability_is_reported_every_second()
    {
        host.Reachability = Reachability.None;
        var seen = new List<KXReachable>();
        KXNetwork.Instance.ObserveReachable(seen.Add);
        host.Step(1.1f, 2);
        host.Reachability = Reachability.Carrier;
        host.Step(1.1f);
        Assert.Equal([KXReachable.None, KXReachable.WWAN], seen[^2..]);
    }

    [Fact]
    public void A_network_observer_that_fails_once_is_called_again()
    {
        int calls = 0;
        KXNetwork.Instance.ObserveReachable(_ =>
        {
            if (++calls == 1)
                throw new InvalidOperationException("The panel is closed.");
        });
        host.Step(1.1f, frames: 5);
        Assert.InRange(calls, 2, 5);
    }

    private byte[] Answer(string request) => SmallServer.Reply(head, Encoding.UTF8.GetBytes(body));
}
