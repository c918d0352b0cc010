/*
 * Checks the requests that the websocket session builds: how their ids are counted, and how the
 * connect query and the login request are signed.
 */
using Engine.Application;
using Engine.Hosting;
using Plugins.ORVKStageWebSocketSDK;

namespace ClientKit.Tests.Realtime;

public sealed class RecordTests
{
    [Fact]
    public void Request_ids_are_counted_per_payload_type()
    {
        Assert.Equal(["0", "1"], [new CmdReq<int>("x", 42, 7).getRequestId(), new CmdReq<int>("x", 42, 7).getRequestId()]);
        // The string payload starts again at 0 after two int payloads, since each payload type has
        // a counter of its own.
        Assert.Equal("""{"requestId":"0","cmd":"x","sendTime":"42","serverTime":null,"modelId":null,"o":"text"}""",
            Json.Write(new CmdReq<string>("x", 42, "text")));
    }

    [Theory]
    [InlineData(Platform.Windows, "Windows")]
    [InlineData(Platform.MacOs, "iOS")]
    [InlineData(Platform.Linux, "Linux")]
    public void The_connect_query_and_the_login_request_are_signed_alike(Platform platform, string name)
    {
        // The fixed clock supplies the sign-time. The expected sign is the same for all three
        // platforms, so the platform does not enter into it.
        using var host = new HeadlessHost(new HostSettings { Platform = platform }) { UtcNow = DateTime.UnixEpoch.AddMilliseconds(1700000000123) };
        const string sign = "f621389e1d1b6b3b2b3da59748f9b313";
        Assert.Equal($"?app-id=app&user-id=42&server-id=-7&sign-time=1700000000123&sign={sign}&platform={name}&device-name={Environment.MachineName}"
            + "&device-type=PC&net-sdk-version=1&chat-sdk-version=2&mail-sdk-version=3", SessionManager.Instance.CreatUrlParams("app", "42", -7, 1, 2, 3));
        Assert.Equal(sign, new LoginReq("app", "42", -7, 1700000000123).sign);
    }
}
