using Engine.Application;
using Engine.Hosting;
using Plugins.ORVKCommonDataSDK;
using Plugins.OrvkUtilSDK;

namespace ClientKit.Tests.CommonData;

public sealed class FacadeTests
{
    [Fact]
    public void The_first_identity_stays_until_the_sdk_is_destroyed()
    {
        using var kit = new Kit();
        CommonDataSDK.Init("", "d", "u", 1, 0, 0);
        CommonDataSDK.Init("a", "d", null, 1, 0, 0);
        Assert.Null(CommonDataSDK.AppId);
        CommonDataSDK.Init("a", "d", "u", 1, 0, 0);
        CommonDataSDK.Init("a", "d2", "u", 2, 3, 1);
        Assert.DoesNotContain(kit.Host.Entries, entry => entry.Text.EndsWith("please first destroy!"));
        CommonDataSDK.Init("a", "d", "v", 1, 0, 0);
        Assert.Contains(kit.Host.Entries, entry => entry.Text.EndsWith("please first destroy!"));
        Assert.Equal(("d", "u", 1, 0, 0),
            (CommonDataSDK.DeviceId, CommonDataSDK.UserId, CommonDataSDK.ServerId, CommonDataSDK.ServerType, CommonDataSDK.DomainType));

        CommonDataSDK.Destroy();
        CommonDataSDK.Destroy();
        Assert.Equal(("u", "", null), (CommonDataSDK.UserId, CommonDataSDK.GetMailGlobalConfig(), CommonDataSDK.GetNetconfig()));
        CommonDataSDK.Init("a", "d", "v", 1, 0, 0);
        Assert.Equal("v", CommonDataSDK.UserId);
    }

    [Fact]
    public void The_highest_version_of_each_sdk_is_reported()
    {
        string program = Directory.CreateTempSubdirectory("quon-versions-").FullName;
        string folder = Directory.CreateDirectory(program + "/resources/sdk_version").FullName;
        File.WriteAllText(folder + "/a.data",
            """{"type":"Plugins.ORVKCommonDataSDK.SdkVersion","fields":{"commonSdkVersion":1,"mailSdkVersion":5,"netSDKVersion":2}}""");
        File.WriteAllText(folder + "/b.data",
            """{"type":"Plugins.ORVKCommonDataSDK.SdkVersion","fields":{"commonSdkVersion":3,"mailSdkVersion":1,"friendSDKVersion":-1}}""");
        using (new HeadlessHost(new HostSettings { Program = program }))
        {
            SdkVersion versions = CommonDataSDK.GetSDKVersion();
            Assert.Equal((3, 5, 2, 0, 0),
                (versions.commonSdkVersion, versions.mailSdkVersion, versions.netSDKVersion, versions.friendSDKVersion, versions.chatSdkVersion));
        }

        Directory.Delete(program, recursive: true);
        using (new HeadlessHost())
            Assert.Equal(10167, CommonDataSDK.GetSDKVersion().commonSdkVersion);
    }

    [Theory]
    [InlineData(0, 0, "https://dev", "wss://dev/v2/gateway/ws", "https://c1", 0)]
    [InlineData(1, 0, "https://dev", "wss://dev/v2/gateway/ws", "https://c1", 0)]
    [InlineData(0, 3, "https://p1", "wss://p1/v2/gateway/ws", "https://c1", 0)]
    [InlineData(1, 3, "http://p2:80", "ws://p2:80/v2/gateway/ws", "https://c2", 0)]
    [InlineData(1, 4, "https://dev", "wss://dev/v2/gateway/ws", "https://c1", 3)]
    [InlineData(2, 3, "https://dev", "wss://dev/v2/gateway/ws", "https://c1", 3)]
    public void Default_urls_depend_on_domain_and_server_type(int domainType, int serverType, string web, string socket, string content, int errors)
    {
        using var host = new HeadlessHost(new HostSettings
        {
            Values = new Dictionary<string, string>
            {
                ["Kit.Host.Development"] = "https://dev",
                ["Kit.Host.FirstProduction"] = "https://p1",
                ["Kit.Host.SecondProduction"] = "http://p2:80",
                ["Kit.Host.FirstContent"] = "https://c1",
                ["Kit.Host.SecondContent"] = "https://c2",
            },
        });
        ORVKUtilSDKLog.EnableConsoleLog(CommonDataSDKLog.PACKAGE_NAME, true);
        Assert.Equal((web, socket, content), (CommonDataSDK.GetDefaultHttpDomain(domainType, serverType),
            CommonDataSDK.GetDefaultWebSocketUrl(domainType, serverType), CommonDataSDK.GetDefaultCDNUrl(domainType, serverType)));
        Assert.Equal(errors, host.Entries.Count(entry => entry.Kind == LogKind.Error && entry.Text.Contains("Type not found! ")));
    }

    [Theory]
    [InlineData("kit.example", "https://kit.example", "wss://kit.example", 0)]
    [InlineData("kit", "https://kit", "wss://kit", 0)]
    [InlineData("httpd:8443/", "https://httpd:8443", "wss://httpd:8443", 0)]
    [InlineData("HTTP://kit.example/", "http://kit.example", "ws://kit.example", 0)]
    [InlineData("ftp://kit.example", "https://dev.kit.quon.example", "wss://dev.kit.quon.example", 1)]
    [InlineData("https:/kit.example", "https://dev.kit.quon.example", "wss://dev.kit.quon.example", 1)]
    [InlineData("https//kit.example", "https://dev.kit.quon.example", "wss://dev.kit.quon.example", 1)]
    [InlineData("no such host", "https://dev.kit.quon.example", "wss://dev.kit.quon.example", 1)]
    [InlineData("http://", "https://dev.kit.quon.example", "wss://dev.kit.quon.example", 1)]
    public void The_host_setting_is_normalized_or_reported_once(string setting, string web, string socket, int errors)
    {
        using var host = new HeadlessHost(new HostSettings { Values = new Dictionary<string, string> { ["Kit.Host"] = setting } });
        Assert.Equal((web, socket + "/v2/gateway/ws"), (CommonDataSDK.GetDefaultHttpDomain(0, 0), CommonDataSDK.GetDefaultWebSocketUrl(0, 0)));
        Assert.Equal(errors, host.Entries.Count(entry => entry.Text.StartsWith("The setting Kit.Host is ignored")));
    }

    [Fact]
    public void A_manager_may_use_another_while_all_are_destroyed()
    {
        using var kit = new Kit();
        _ = Leaving.Instance;
        CommonUserManager users = CommonUserManager.Instance;
        Managers.DestroyAll();
        Assert.NotSame(users, CommonUserManager.Instance);
        Assert.EndsWith("DestroyAll2", kit.Host.Entries[^1].Text);
    }

    [Fact]
    public void A_manager_that_fails_to_end_does_not_keep_the_others_alive()
    {
        using var kit = new Kit();
        Custom.Ending = static () => throw new InvalidOperationException("the game's manager");
        _ = Custom.Instance;
        Kit.Init();
        CommonUserManager users = CommonUserManager.Instance;
        CommonDataSDK.Destroy();

        Assert.NotSame(users, CommonUserManager.Instance);
        Assert.Contains(kit.Host.Entries, entry => entry.Kind == LogKind.Exception && entry.Text.Contains("the game's manager"));
        Custom.Ending = null;
    }

    [Fact]
    public void Preferences_are_kept_for_each_user()
    {
        using var kit = new Kit();
        SaveHelper.SetString("u", "key", "value");
        SaveHelper.SetBool("", "flag", true);
        SaveHelper.SetString("u", "key", "");
        Assert.Equal(("value", "none", "value"),
            (SaveHelper.GetString("u", "key", "none"), SaveHelper.GetString("v", "key", "none"), Preferences.GetText("u-key")));
        Assert.Equal((true, 1, false),
            (SaveHelper.GetBool(null, "flag", false), SaveHelper.GetInt("DEFAULT_USER_ID-flag", 0), SaveHelper.GetBool("u", "flag", false)));
    }

    /// <summary>Doesn't call the base method unless its own part succeeds.</summary>
    private sealed class Custom : BaseManager<Custom>
    {
        public static Action? Ending { get; set; }

        public override void Destroy()
        {
            SetDrity();
            Ending?.Invoke();
            base.Destroy();
        }
    }

    private sealed class Leaving : BaseManager<Leaving>
    {
        public override void Destroy()
        {
            base.Destroy();
            CommonDataLanguageManager.Instance.GetLanguage("goodbye");
        }
    }
}
