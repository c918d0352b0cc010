using ClientController;
using Engine.Application;
using Engine.Hosting;
using QUON.Common;

namespace Client.Tests.Versions;

public sealed class GameVersionTests
{
    [Fact]
    public void A_version_reply_parses_to_a_record_or_an_error()
    {
        using var host = new HeadlessHost();
        var (record, code, error) = GameVersion.ParseUpdateVersionData("""
            {"retCode":0,"retMsg":"","data":{"resVersion":"2.0","confDownloadUrl":"a;;b","resDownloadUrl":"x","resDownloadUrls":["y"],
                "appUpdateStrategy":7,"resUpdateStrategy":9}}
            """);
        Assert.Equal((0, null, "2.0", null), (code, error, record!.resVersion, record.appDownloadUrls));
        Assert.Equal(["a", "", "b"], record.confDownloadUrls!);
        Assert.Equal(["y"], record.resDownloadUrls!);
        Assert.Equal((EAppUpdateStrategy.DoNothing, 0, EResUpdateStrategy.ForceUpdate, 2),
            (record.GetAppUpdateStrategy(), record.appUpdateStrategy, record.GetResUpdateStrategy(), record.sdkServerType));

        Assert.Equal((null, 1001, "m"), GameVersion.ParseUpdateVersionData("""{"retCode": 1001, "retMsg": "m"}"""));
        Assert.Equal((null, 0, null), GameVersion.ParseUpdateVersionData(""));
        foreach (string broken in new[] { """{"retCode": 0}""", "<html>" })
        {
            (record, code, error) = GameVersion.ParseUpdateVersionData(broken);
            Assert.Equal((null, true, true), (record, code != 0, error?.Length > 0));
        }
    }

    [Fact]
    public void The_version_in_use_is_the_newest_known_one()
    {
        using var host = new HeadlessHost(new HostSettings { Version = "9.0" });
        Assert.Equal(("", "", "9.0", "default"),
            (GameVersion.GetResVersion(), GameVersion.GetVersion("Corvo"), GameVersion.GetAppVersion(), GameVersion.GetChannel()));
        GameVersion.SetClientVersion(new ClientVersion { resVersion = "1.0", cfgVersion = "1.1" });
        Assert.Equal(("1.0", "1.1"), (GameVersion.GetVersion("Main"), GameVersion.GetVersion("Corvo")));
        GameVersion.SetUpdateVersion(new UpdateVersion { resVersion = "2.0", confVersion = "2.1" }, GameVersion.EUpdateVersionFrom.REMOTE);
        GameVersion.SetUsedConfVersion("3.1");
        GameVersion.SetUsedResVersion("");
        Assert.Equal(("2.0", "3.1", "1.0", "1.1"),
            (GameVersion.GetResVersion(), GameVersion.GetCfgVersion(), GameVersion.GetClientVersion("Main"), GameVersion.GetClientVersion("Corvo")));

        Assert.True(GameVersion.ValidUpdateVersion(new UpdateVersion { resVersion = "1.0", confVersion = "1.1.0" }));
        Assert.False(GameVersion.ValidUpdateVersion(new UpdateVersion { resVersion = "0.9", confVersion = "1.1" }));
        Assert.False(GameVersion.ValidUpdateVersion(new UpdateVersion { resVersion = "1.0", confVersion = "new" }));
        Assert.False(GameVersion.ValidUpdateVersion(null));
    }

    [Theory]
    [InlineData("", "http://x/android/Main", "http://x/android/Corvo")]
    [InlineData("test", "http://x/android/test/Main", "http://x/android/test/Corvo")]
    public void Content_urls_contain_the_platform_the_environment_and_the_package(string env, string main, string corvo)
    {
        using var host = new HeadlessHost();
        Assert.Equal(("", "", 0), (GameVersion.GetUpdateResDownloadAddress(), GameVersion.GetWXCDN(), GameVersion.GetUpdateCfgDownloadAddressV2().Length));
        GameVersion.SetClientVersion(new ClientVersion { env = env });
        GameVersion.SetUpdateVersion(new UpdateVersion { resDownloadUrl = "http://x", confDownloadUrls = ["http://x"] }, GameVersion.EUpdateVersionFrom.LOCAL);
        Assert.Equal(main, GameVersion.GetUpdateResDownloadAddress());
        Assert.Equal([corvo], GameVersion.GetUpdateCfgDownloadAddressV2());
        Assert.Equal(main[..main.LastIndexOf('/')], GameVersion.GetWXCDN());
    }

    [Fact]
    public void Servers_are_chosen_by_latency_or_else_round_robin()
    {
        using var host = new HeadlessHost();
        GameVersion.SetServerlistConfig(new ServerListConfig { DomainList = ["http://a.x/1", "http://b.x/2", "http://c.x/3"] });
        GameVersion.SetUpdateVersion(new UpdateVersion { gateWayHost = ["a.x", "b.x"], gateWayTcpPort = 9 }, GameVersion.EUpdateVersionFrom.REMOTE);
        Assert.Equal(["http://a.x/1", "http://b.x/2", "http://c.x/3", "http://a.x/1"], Enumerable.Range(0, 4).Select(_ => GameVersion.GetWebServerUrl()));
        Assert.Equal(("default", "a.x", 9),
            (GameVersion.GetLoginServerInfo().key, GameVersion.GetLoginServerInfo().ip, GameVersion.GetLoginServerInfo().port));

        GameVersion.SetDomainPing(new() { baseAddress = "a.x", pingSuccess = true, time = 0.3f });
        GameVersion.SetDomainPing(new() { baseAddress = "b.x", pingSuccess = true, time = 0.1f });
        GameVersion.SetDomainPing(new() { baseAddress = "c.x", pingSuccess = false, time = 0 });
        Assert.Equal("http://b.x/2", GameVersion.GetWebServerUrl());
        Assert.Equal("a.x", GameVersion.GetLoginServerInfo().ip);
        GameVersion.ClearLoginServerInfo();
        Assert.Equal("b.x", GameVersion.GetLoginServerInfo().ip);

        GameVersion.Clear();
        Assert.Equal(3, GameVersion.GetDomainPingLengcy().Count);
        Preferences.SetText(GameVersion.SAVE_KEY_CACHED_DOMAIN_LENGCY, "{");
        GameVersion.Clear();
        Assert.Empty(GameVersion.GetDomainPingLengcy());
    }

    [Fact]
    public void The_user_id_the_server_id_and_the_last_reply_are_saved()
    {
        using var host = new HeadlessHost();
        GameVersion.SetUpdateVersion(new UpdateVersion { serverId = 5 }, GameVersion.EUpdateVersionFrom.REMOTE);
        Assert.Equal((0L, 5), (GameVersion.GetUID(), GameVersion.GetServerId()));
        GameVersion.SetUID(9_000_000_000);
        GameVersion.SetServerId(7, GameVersion.EServerIdFrom.FROM_MANUAL_SET);
        GameVersion.SaveUpdateVersion2Cache("""{"retCode":0,"data":{"serverId":6}}""");
        GameVersion.Clear();
        Assert.Equal((9_000_000_000, 7, 6),
            (GameVersion.GetUID(), GameVersion.GetServerId(), GameVersion.TryGetCachedUpdateVersion().UpdateVersion!.serverId));
        GameVersion.ClearCachedUpdateVersion();
        Assert.Null(GameVersion.TryGetCachedUpdateVersion().UpdateVersion);
        Preferences.SetText(GameVersion.SAVE_KEY_UID, "me");
        GameVersion.Clear();
        Assert.Equal(0, GameVersion.GetUID());
    }
}
