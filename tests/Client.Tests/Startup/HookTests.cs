using Client.Tests.Platform;
using KXSDK.Account;

namespace Client.Tests.Startup;

public sealed class HookTests : SdkFixture
{
    [Fact]
    public void Events_reach_the_analytics_services()
    {
        SDKtoLua.SentEvent("e");
        SDKtoLua.SentBIEvent("b");
        SDKtoLua.SendFrameBIEvent("f", "k", 1);
        Bridge_AOT.GetBIBaseParamFunc = () => """{"base":{"a":[1]}}""";
        SDKtoLua.SendFrameBIEvent("f", "k", 1, "l", null);
        Assert.Equal(["traceEvent(203, e, {})", "traceEvent(20, e, {})", "traceEvent(202, e, {})", "traceEvent(203, b, null)",
            """traceEvent(203, f, {"k":1})""", """traceEvent(203, f, {"base":{"a":[1]},"k":1,"l":null})"""], Events());

        Assert.Throws<ArgumentException>(() => SDKtoLua.SendFrameBIEvent("f", "base", 1));
        Assert.ThrowsAny<Exception>(() => SDKtoLua.SentEvent("e", "[1]"));
        Assert.Empty(Events());
    }

    [Fact]
    public void An_account_result_without_the_game_is_lost_with_one_error()
    {
        var result = new KXAccountResult();
        Bridge_AOT.SDK_AccountCallbackFunc(AccountHandlerType.Login, result);
        Assert.Equal("KXSDK SDK_AccountCallback is null, please check if the callback is set correctly.", Assert.Single(Host.Entries).Text);
        KXAccountResult? received = null;
        Bridge_AOT.SDK_AccountCallback = (_, given) => received = given;
        Bridge_AOT.SDK_AccountCallbackFunc(AccountHandlerType.Login, result);
        Assert.Same(result, received);
    }

    [Fact]
    public void The_notification_permission_is_requested_only_when_it_is_missing()
    {
        SDKtoLua.Authorized();
        Answer("AuthorizedCallback", "1");
        Assert.DoesNotContain("requestPermission(1)", Sdk.Take());
        Answer("AuthorizedCallback", "0");
        Assert.Equal(["requestPermission(1)"], Sdk.Take());
    }

    [Fact]
    public void The_push_token_is_not_logged()
    {
        SDKtoLua.AddPushDeviceTokenHandler();
        Answer("PushTokenCallback", "secret-token");
        Assert.Contains(Host.Entries, entry => entry.Text == "设置推送DeviceToken的回调：***");
        Assert.DoesNotContain(Host.Entries, entry => entry.Text.Contains("secret-token", StringComparison.Ordinal));
    }

    private string[] Events() => [.. Sdk.Take().Where(call => call.StartsWith("traceEvent", StringComparison.Ordinal))];
}
