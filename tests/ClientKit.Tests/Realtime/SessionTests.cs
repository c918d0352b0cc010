using Engine.Hosting;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;
using Services;
using Services.Gateway;

namespace ClientKit.Tests.Realtime;

public sealed class SessionTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private LocalServices services = LocalServices.Start();
    private readonly SessionManager session = SessionManager.Instance;
    private readonly Player player;

    public SessionTests()
    {
        DomainConfigV2.SetWebsocketUrl(services.Address.Replace("http", "ws") + GatewayService.Path);
        player = new Player(session, "42");
    }

    public void Dispose()
    {
        host.Dispose();
        services.Dispose();
    }

    [Fact]
    public void Two_sessions_chat_and_come_back_when_the_gateway_does()
    {
        var otherSession = new SessionManager();
        var other = new Player(otherSession, "43");
        session.RegisterProtoHandler(player);
        otherSession.RegisterProtoHandler(other);
        player.Connect();
        other.Connect();
        Until(() => player.Events.Count == 2 && other.Events.Count == 2);
        player.Say("hello");
        Until(() => other.Chat.Any());
        Assert.Equal(["hello"], other.Chat);
        Assert.Equal(["connected", "logged in"], player.Events);

        int port = new Uri(services.Address).Port;
        services.Dispose();
        Until(() => player.Events.Contains("failed") && other.Events.Contains("failed"));
        services = LocalServices.Start(port);
        Until(() => player.Events[^1] == "logged in" && other.Events[^1] == "logged in", frame: 1);
        Assert.Equal("reconnected", player.Events[^2]);
        other.Say("still there?");
        Until(() => player.Chat.Count() == 2);
        Assert.Equal("still there?", player.Chat.Last());
        Assert.DoesNotContain("closed", player.Events);

        void Until(Func<bool> test, float frame = 0) => Assert.True(host.StepUntil(() =>
        {
            host.Step(frame);
            otherSession.Update();
            return test();
        }));
    }
}
