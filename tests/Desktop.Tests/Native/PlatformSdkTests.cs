using System.Text.Json.Nodes;
using Desktop.Native;
using Engine.Application;
using Engine.Hosting;
using KXSDK;
using KXSDK.Account;
using KXSDK.Common;
using KXSDK.Extend.StageCrash;
using KXSDK.Interface;
using Plugins.ORVKChatSDKV2;

namespace Desktop.Tests.Native;

/// <summary>Tests the desktop platform SDK through the client's API.</summary>
public sealed class PlatformSdkTests : IDisposable
{
    private readonly string data = Directory.CreateTempSubdirectory("quon-").FullName;
    private readonly List<string> heard = [];
    private HeadlessHost? host;

    public void Dispose()
    {
        host?.Dispose();
        Directory.Delete(data, recursive: true);
    }

    [Fact]
    public void The_client_starts_with_it()
    {
        QuonSDK sdk = Start(("Sdk.GameId", "7"), ("Sdk.Channel", "dev"));
        sdk.Init(result => heard.Add($"init {result.Code} {result.Message}"));
        Assert.Empty(heard);
        host!.Step();
        Assert.Equal(["init 0 Success"], heard);
        Assert.Equal("KXPackageInfo{gameId=7, env=0, region=, channel=dev, pkgId=}", sdk.GetPackageInfo()!.ToString());
        Assert.Equal("7", KXSDK.Internal.KXConfig.GameId.ToString());
        Dictionary<string, object?> attributes = sdk.GetReportBaseAttributes(KXReportType.BI)!;
        Assert.Equal([Device.Id, App.Identifier, App.Version], [attributes["kx_device_id"], attributes["packageName"], attributes["appVersion"]]);
    }

    [Theory]
    [InlineData("10000", "init 10000")]
    [InlineData("none", "")]
    public void Its_start_can_fail_for_tests(string setting, string expected)
    {
        QuonSDK sdk = Start(("Sdk.InitCode", setting), ("Sdk.PackageInfo", "null"));
        sdk.Init(result => heard.Add($"init {result.Code}"));
        host!.Step(frames: 5);
        Assert.Equal(expected, string.Join(" ", heard));
        Assert.Null(sdk.GetPackageInfo());
    }

    [Fact]
    public void The_guest_stays_the_same_and_his_token_is_kept_nowhere()
    {
        KXUser first = SignIn(LoginType.Auto), again = SignIn(LoginType.Guest);
        Assert.Equal((true, false), (first.IsNew, again.IsNew));
        Assert.Equal(first.UserId, again.UserId);
        Assert.NotEqual(first.Token, again.Token);
        Assert.False(again.IsBound(SocialType.Facebook));

        QuonSDK.Instance.TraceEvent(KXReportType.BI, "Login", new() { ["accessToken"] = again.Token });
        StageCrashWrapper.LogException(new CrashException("Refused", $$"""{"token":"{{again.Token}}"}""", null));
        QuonSDK.Instance.Logout();
        host!.Step();
        Assert.Null(QuonSDK.Instance.GetCurrentUser());
        foreach (string file in Directory.GetFiles(data, "*", SearchOption.AllDirectories))
            Assert.DoesNotContain(again.Token!, File.ReadAllText(file));
        Assert.DoesNotContain(host.Entries, entry => entry.Text.Contains(again.Token!));
    }

    [Fact]
    public void What_a_desktop_lacks_is_refused_and_never_passes_for_done()
    {
        QuonSDK sdk = Start();
        sdk.AddAccountHandler((type, result) => heard.Add($"{type} {result.Code} {result.User}"));
        sdk.Login(LoginType.Facebook);
        sdk.LoginPassword("n", "p");
        sdk.ResetAccount();
        sdk.SwitchAccount(SocialType.Google, true);
        sdk.BindAccount(SocialType.Google, true);
        sdk.UpdateBindAccount(SocialType.Google);
        sdk.UnbindAccount(SocialType.Google);
        sdk.DeleteAccount();
        sdk.RecoverAccount();
        sdk.SafeVerify(VerifyType.Phone, true, result => heard.Add($"verify {result.Code}"));
        sdk.ShareLink(ShareChannel.System, new KXLinkContent(), result => heard.Add($"share {result.Code}"));
        sdk.Friends(SocialType.Facebook, result => heard.Add($"friends {result.Code}"));
        sdk.RedeemCode("x", result => heard.Add($"redeem {result.Code}"));
        sdk.RequestAuthorization(KXAuthorizationType.Notification, on => heard.Add("request " + on));
        sdk.Authorized(KXAuthorizationType.Notification, on => heard.Add("authorized " + on));
        sdk.OpenLauncherPrivacy(on => heard.Add("privacy " + on));
        sdk.ShowWebView("file:///etc/passwd", false, "", result => heard.Add($"web {result.Code}"));
        Assert.Empty(heard);
        host!.Step();
        Assert.Equal(
        [
            "Login 11002 ", "Login 10013 ", "Reset 10013 ", "Switch 11002 ", "Bind 11002 ", "Bind 11002 ", "Unbind 11002 ", "DeleteAccount 10013 ", "RevokeDeletion 10013 ",
            "verify 10013", "share 10013", "friends 11002", "redeem 10013", "request False", "authorized False", "privacy False", "web 10002",
        ], heard);
        Assert.Contains("10013", ORVKChatSDKV2API.Instance.gameCallSdk("openChat", "{}"));
    }

    [Fact]
    public void Every_method_that_the_client_calls_is_there()
    {
        QuonSDK sdk = Start();
        sdk.OpenPrivacy();
        sdk.SetConsentData(null);
        sdk.EnterGame(new KXPlayer());
        sdk.UpdatePlayerInfo(new KXPlayer());
        sdk.UserCenter();
        sdk.ShowFAQs(new AttachParams());
        sdk.ShowSingleFAQ(new FaqParams());
        sdk.SetUnreadMessageCountHandler(null);
        sdk.GetReportBaseAttributes(KXReportType.BI, attributes => heard.Add("attributes " + attributes!.Count));
        sdk.AddPushDeviceTokenHandler(null);
        sdk.AddRecvNotificationHandler(null);
        sdk.ClearNotifications([1]);
        sdk.ClearAllNotifications();
        sdk.CancelPendingNotifications([1]);
        sdk.CancelAllPendingNotifications();
        sdk.SendLocalNotification(new KXNotification());
        sdk.CreateNotificationChannel(new KXNotificationChannel());
        sdk.OpenNotificationChannelSetting("");
        sdk.DeleteNotificationChannel("");
        sdk.DeleteNotificationChannelGroup("");
        sdk.ShowCommunity(CommunityType.Facebook);
        sdk.ShowCommunity("https://quon.example/community");
        sdk.AddDeepLinkHandler(null);
        sdk.AddHeadsetConnectHandler(null);
        sdk.StoreReview();
        sdk.StoreDetails();
        sdk.UpdateSDKLanguage("de");
        sdk.ShowWebView("https://quon.example/news", true, "", result => heard.Add($"web {result.Code}"));
        sdk.AddScreenChangeHandler(size => heard.Add($"screen {size.Width} {size.Height}"));
        Assert.Empty(sdk.GetNotificationChannelIds());
        Assert.Empty(sdk.GetSdkPluginVersions());
        Assert.Null(sdk.GetPrivacyRegionData().RegionCode);
        var platform = KXSDK.Internal.KXInternal.Platform;
        Assert.Equal((App.Version, "1"), (platform.AppVersionName(), platform.AppVersionCode()));
        Assert.NotEmpty(platform.SDKVersion()!);

        host!.Resize(600, 800);
        host.Step(frames: 3);
        Assert.Equal(["attributes 4", "web 0", "screen 600 800"], heard);
        Assert.Equal(["https://quon.example/community", "https://quon.example/news"], host.OpenedUrls);
        sdk.StoreReview();
        Assert.Single(host.Entries, entry => entry.Text.Contains("storeReview"));
    }

    [Fact]
    public void Events_and_errors_stand_in_the_journal()
    {
        QuonSDK sdk = Start();
        sdk.Init(null);
        sdk.SetCrashlyticsCustomKeys(new() { ["guild"] = "狼" });
        sdk.TraceEvent(KXReportType.Facebook, "Tutorial", new() { ["step"] = 3, ["pushToken"] = "s3cret" });
        sdk.TraceEvent(KXReportType.BI, "Empty", null);
        Log.Error("NullReferenceException: not set");
        sdk.SetConsentData(new ConsentData { AnalyticsStorage = false });
        sdk.TraceEvent(KXReportType.BI, "Refused", null);

        string[] events = File.ReadAllLines(data + "/sdk/events.jsonl");
        Assert.Equal(["kx_stage_init_start", "kx_stage_call_init", "Tutorial", "Empty"], events.Select(line => (string?)JsonNode.Parse(line)!["name"]));
        Assert.StartsWith("""{"type":20,"name":"Tutorial","payload":{"step":3,"pushToken":"***"},"time":""", events[2]);
        JsonNode error = JsonNode.Parse(Assert.Single(File.ReadAllLines(data + "/sdk/errors.jsonl")))!;
        Assert.Equal(("NullReferenceException", "not set", "狼"), ((string?)error["name"], (string?)error["reason"], (string?)error["keys"]!["guild"]));
        Assert.Equal("Events_and_errors_stand_in_the_journal", (string?)error["stackTrace"]![0]!["method"]);
    }

    [Fact]
    public void A_journal_that_cannot_be_written_disturbs_nobody()
    {
        File.WriteAllText(data + "/sdk", "a file where the folder should be");
        QuonSDK sdk = Start();
        sdk.AddAccountHandler((type, result) => heard.Add($"{type} {result.Code}"));
        sdk.TraceEvent(KXReportType.BI, "lost", null);
        sdk.Login(LoginType.Auto);
        host!.Step();
        Assert.Equal([$"Login {KXCode.SYSTEM_ERROR}"], heard);
        Assert.All(host.Entries, entry => Assert.True(entry.Kind is LogKind.Info or LogKind.Warning));
    }

    [Fact]
    public void The_exit_is_heard_before_it_happens()
    {
        QuonSDK sdk = Start();
        sdk.AddExitHandler(result => heard.Add($"exit {result.Code} {host!.QuitAsked}"));
        sdk.Exit();
        host!.Step();
        Assert.Equal(["exit 0 False"], heard);
        Assert.True(host.QuitAsked);
    }

    private QuonSDK Start(params (string Name, string Value)[] settings)
    {
        host?.Dispose();
        host = new HeadlessHost(new HostSettings { Persistent = data, Version = "1.2.3", Identifier = "com.quon.test", Values = settings.ToDictionary(value => value.Name, value => value.Value) });
        NativeClasses.Register();
        return QuonSDK.Instance;
    }

    private KXUser SignIn(LoginType type)
    {
        Start().Login(type);
        Assert.Null(QuonSDK.Instance.GetCurrentUser());
        host!.Step();
        return QuonSDK.Instance.GetCurrentUser()!;
    }
}
