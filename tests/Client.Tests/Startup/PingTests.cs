using ClientController;
using Engine.Application;
using Engine.Hosting;
using QUON.Common;
using QUON.HotUpdate;

namespace Client.Tests.Startup;

public sealed class PingTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void The_average_of_three_pings_counts_failures_heavily()
    {
        int asked = 0;
        // 0.1 s, 0.2 s, then no answer at all; the other host refuses.
        host.PingAnswer = name => name == "a.example" ? ++asked < 3 ? asked * 100 : int.MaxValue : -1;
        var events = new List<string>();
        SDKBIBridge.SendBIEventAction = (name, parameters) => events.Add($"{name} {parameters!["domain"]}");
        var operation = new PingDomainOperation(["http://a.example/x", "http://a.example/x", "b.example", "localhost"]);
        operation.AutoStart();
        host.Step(0.05f, 300);
        Assert.True(operation.IsDone);
        Assert.Equal(["LaunchPingFailed ", "LaunchPingFailed b.example", "LaunchPingSuccess a.example"], events);
        GameVersion.DomainPingLatency answered = GameVersion.GetDomainPingLengcy()["a.example"];
        Assert.True(answered.pingSuccess);
        Assert.Equal((0.3f + 20) / 3, answered.time, 0.05f);
        Assert.False(GameVersion.GetDomainPingLengcy()["b.example"].pingSuccess);
    }

    [Fact]
    public void The_fastest_domain_and_gateway_are_chosen()
    {
        host.PingAnswer = name => name == "b.example" ? 10 : 300;
        new PingDomainOperation(["http://a.example/v", "http://b.example/v", "c.example", "b.example"]).AutoStart();
        host.Step(0.05f, 60);
        GameVersion.SetServerlistConfig(new ServerListConfig { DomainList = ["http://a.example/v", "http://b.example/v"] });
        GameVersion.SetUpdateVersion(new UpdateVersion { gateWayHost = ["c.example", "b.example"], gateWayTcpPort = 9 },
            GameVersion.EUpdateVersionFrom.REMOTE);
        Assert.Equal(("http://b.example/v", "b.example"), (GameVersion.GetWebServerUrl(), GameVersion.GetLoginServerInfo().ip));
        // The results are saved for the next start.
        GameVersion.Clear();
        Assert.Contains("b.example", Preferences.GetText(GameVersion.SAVE_KEY_CACHED_DOMAIN_LENGCY));
        Assert.True(GameVersion.GetDomainPingLengcy()["b.example"].pingSuccess);
    }
}
